// Encrypts and decrypts bytes and texts with a password. The cipher is weak: it only hides them from a
// passing glance.
#pragma once

#include "runtime/files/files.h"

class n_cryptoapi {
 public:
  // A provider defines how a password becomes a key. Only the default provider exists here. If another one is
  // set, every encryption and decryption fails, because the result would be wrong.
  static Text of_getdefaultprovider() { return "Microsoft Base Cryptographic Provider v1.0"; }
  void of_setprovider(const Text& as_cryptoservice) { is_cryptoservice = as_cryptoservice; }

  // After a failed encryption or decryption, which returns no bytes or a null text, this tells the reason.
  const Fault& of_getlasterror() const { return fallo_; }

  // With this cipher, encryption and decryption are the same, so `ab_encrypt` changes nothing.
  QByteArray of_encryptdecrypt(const QByteArray& ablob_data, const Text& as_password, bool ab_encrypt);
  QByteArray of_encrypt(const QByteArray& ablob_data, const Text& as_password) {
    return of_encryptdecrypt(ablob_data, as_password, true);
  }
  QByteArray of_decrypt(const QByteArray& ablob_data, const Text& as_password) {
    return of_encryptdecrypt(ablob_data, as_password, false);
  }

  // An encrypted text ends before its first zero byte, so its end may be lost. With `ab_removebad` nothing is
  // lost, and the text contains no tabs or line breaks: variants of the password are tried until one gives
  // such a text. Its first character tells of_decrypt() the variant.
  Text of_encrypt(const Text& as_data, const Text& as_password, bool ab_removebad = false);
  Text of_decrypt(const Text& as_data, const Text& as_password, bool ab_removebad = false);

  Fault of_readfile(const Text& as_filename, QByteArray& ablob_contents) const {
    return read_file(as_filename, ablob_contents);
  }
  Fault of_writefile(const Text& as_filename, const QByteArray& ablob_filedata) const {
    return write_file(as_filename, ablob_filedata);
  }

 private:
  Text texto(const QByteArray& bytes) const;

  Text is_cryptoservice = of_getdefaultprovider();
  Fault fallo_;
};
