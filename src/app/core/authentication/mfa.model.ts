/** A linked authenticator device. */
export interface MfaDevice {
  id: number;
  device_name: string;
  date_added: string;
}

/** The key for setting up an authenticator device, as a QR code and as text. */
export interface MfaQrCode {
  image_url: string;
  code: string;
}

/** The response to a valid one-time code. */
export interface MfaProof {
  otp_signature: string;
}
