/** A linked authenticator device. */
export interface MfaDevice {
  id: number;
  device_name: string;
  date_added: string;
}

/** What a new authenticator device needs: its key, as a picture and as text. */
export interface MfaQrCode {
  image_url: string;
  code: string;
}

/** The answer to an accepted code. */
export interface MfaProof {
  otp_signature: string;
}
