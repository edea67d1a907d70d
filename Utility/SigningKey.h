#pragma once

#include <string>
#include <string_view>

// Signatures with Ed25519. Signing a text needs the private key, and checking the signature only the public key. Keys and signatures are
// hexadecimal texts.
namespace SigningKey {
std::string MakePrivateKey();
bool IsPrivateKey(std::string_view text);
// Both functions throw if the private key is damaged.
std::string PublicKeyOf(std::string_view privateKey);
std::string Sign(std::string_view text, std::string_view privateKey);
// Returns false if the public key or the signature is damaged, too.
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);
}  // namespace SigningKey
