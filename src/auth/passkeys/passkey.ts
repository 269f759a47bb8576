export interface Passkey {
  id: string;
  /** The kind of device that it was made on. */
  name: string;
  createdAt: string;
}

// What an authenticator answers, with its bytes in base64url.

export interface PasskeyAssertion {
  id: string;
  clientDataJSON: string;
  authenticatorData: string;
  signature: string;
  userHandle: string;
}

export interface PasskeyAttestation {
  id: string;
  clientDataJSON: string;
  attestationObject: string;
  publicKey: string;
}
