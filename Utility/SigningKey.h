#pragma once

#include <string>
#include <string_view>

// Signatures with Ed25519. Only the owner of the private key can sign a text, and everybody who knows the public key can check the
// signature. Keys and signatures are hexadecimal texts.
namespace SigningKey {
std::string MakePrivateKey();
bool IsPrivateKey(std::string_view text);
// Both functions throw if the private key is damaged.
std::string PublicKeyOf(std::string_view privateKey);
std::string Sign(std::string_view text, std::string_view privateKey);
// Returns false if the public key or the signature is damaged, too.
bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature);
}  // namespace SigningKey
