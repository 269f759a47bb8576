import { id, moment, record, text } from "@/kernel/api/record";

export const Passkey = record({
  id,
  /** The kind of device that it was made on. */
  name: text,
  createdAt: moment,
});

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
