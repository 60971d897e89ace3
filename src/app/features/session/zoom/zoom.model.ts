/** A meeting or a webinar. */
export interface ZoomEntity {
  /** The meeting number. */
  id: number;
  passcode: string;
  apikey: string;
}

export interface ZoomSignatureResponse {
  signature: string;
  pv_jwt_token: string;
}

/** The configuration for the page in the iframe, with the names that the page expects. */
export interface ZoomConfig {
  userName: string | undefined;
  userEmail: string;
  meetingNumber: number;
  passWord: string;
  signature: string;
  apiKey: string;
  pv_token: string;
  appName: string;
}

export const ZoomResponseActionEnum = { RefreshSignature: 0, Received: 1 } as const;
