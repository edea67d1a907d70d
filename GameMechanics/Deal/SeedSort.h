#pragma once

#include <bit>
#include <utility>

// Sorts a list when it is constructed. Don't replace the algorithm: it isn't stable, and saved seeds depend on the order in which it
// leaves equal entries. compare returns a number below 0, 0 or above 0.
template <class List, class Compare>
class SeedSort {
public:
    SeedSort(List& list, Compare compare) : _list(list), _compare(compare) {
        int size = static_cast<int>(list.size());
        if (size > 1)
            Sort(0, size - 1, 2 * static_cast<int>(std::bit_width(static_cast<unsigned>(size))));
    }

private:
    void Swap(int a, int b) {
        if (a != b)
            std::swap(_list[a], _list[b]);
    }
    void SwapIfGreater(int a, int b) {
        if (a != b && _compare(_list[a], _list[b]) > 0)
            std::swap(_list[a], _list[b]);
    }

    // Sorts the entries from lo to hi, both included: a quicksort that leaves small parts to an insertion sort, and uses a heapsort if it
    // has divided the list too often. std::sort could leave equal entries in another order, on which saved seeds depend.
    void Sort(int lo, int hi, int depthLimit) {
        while (hi > lo) {
            int size = hi - lo + 1;
            if (size <= 16) {
                if (size == 2) {
                    SwapIfGreater(lo, hi);
                } else if (size == 3) {
                    SwapIfGreater(lo, hi - 1);
                    SwapIfGreater(lo, hi);
                    SwapIfGreater(hi - 1, hi);
                } else {
                    InsertionSort(lo, hi);
                }
                return;
            }
            if (depthLimit == 0) {
                HeapSort(lo, hi);
                return;
            }

            --depthLimit;
            int middle = Partition(lo, hi);
            Sort(middle + 1, hi, depthLimit);
            hi = middle - 1;
        }
    }

    void InsertionSort(int lo, int hi) {
        for (int i = lo + 1; i <= hi; ++i) {
            auto entry = std::move(_list[i]);
            int place = i;
            for (; place > lo && _compare(_list[place - 1], entry) > 0; --place)
                _list[place] = std::move(_list[place - 1]);
            _list[place] = std::move(entry);
        }
    }

    // Moves the smaller entries before the pivot and the larger ones behind it. Returns the index of the pivot.
    int Partition(int lo, int hi) {
        int middle = lo + (hi - lo) / 2;
        SwapIfGreater(lo, middle);
        SwapIfGreater(lo, hi);
        SwapIfGreater(middle, hi);
        auto pivot = _list[middle];
        Swap(middle, hi - 1);

        int left = lo, right = hi - 1;
        while (left < right) {
            while (_compare(_list[++left], pivot) < 0)
                ;
            while (_compare(pivot, _list[--right]) < 0)
                ;
            if (left >= right)
                break;
            Swap(left, right);
        }

        Swap(left, hi - 1);
        return left;
    }

    void HeapSort(int lo, int hi) {
        int size = hi - lo + 1;
        for (int i = size / 2; i >= 1; --i)
            SiftDown(i, size, lo);
        for (int i = size; i > 1; --i) {
            Swap(lo, lo + i - 1);
            SiftDown(1, i - 1, lo);
        }
    }

    // Restores the order of the heap below its entry i, counted from 1. The heap begins at the index lo of the list.
    void SiftDown(int i, int size, int lo) {
        auto entry = _list[lo + i - 1];
        while (i <= size / 2) {
            int child = 2 * i;
            if (child < size && _compare(_list[lo + child - 1], _list[lo + child]) < 0)
                ++child;
            if (_compare(entry, _list[lo + child - 1]) >= 0)
                break;
            _list[lo + i - 1] = _list[lo + child - 1];
            i = child;
        }
        _list[lo + i - 1] = entry;
    }

    List& _list;
    Compare _compare;
};
