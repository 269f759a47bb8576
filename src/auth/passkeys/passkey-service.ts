/*
 * Carries passkeys between the platform and the browser's credentials API. Signing in and adding a
 * passkey take the same path: fetch the options, turn their base64url fields into bytes, let the
 * browser ask the person, and turn the answer's bytes back into text. askForPasskey leaves the
 * sending to signInWithPasskey, whereas createPasskey also registers what it made. The small calls
 * at the end serve enrolment by link and the list of passkeys.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { id, list, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { postProof, type SignInOutcome, type SignInPurpose } from "../oauth";
import { Passkey, type PasskeyAssertion, type PasskeyAttestation } from "./passkey";

/**
 * atob knows only the standard alphabet, so - and _ first become + and /; it accepts missing
 * padding. Each letter of its result stands for one byte: -_8 becomes +/8 and then the bytes 251
 * and 255.
 */
const toBytes = (text: string) =>
  Uint8Array.from(atob(text.replaceAll("-", "+").replaceAll("_", "/")), (letter) => letter.charCodeAt(0));

/**
 * The reverse of toBytes, with the padding dropped: the bytes 251 and 255 become +/8= and then
 * -_8. Null, which the browser may give for a user handle or a public key, becomes an empty text.
 */
const toText = (bytes: ArrayBuffer | null): string =>
  btoa(String.fromCharCode(...new Uint8Array(bytes ?? [])))
    .replaceAll("+", "-")
    .replaceAll("/", "_")
    .replaceAll("=", "");

const post = (path: string, attributes: object = {}, signal?: AbortSignal) =>
  apiClient.post(path, { data: { attributes } }, { signal });

/** Closing the browser's prompt is no failure. */
function unlessDismissed(failure: unknown): null {
  // Browsers report NotAllowedError for a closed prompt and for a timeout alike. AbortError comes
  // when the caller's signal withdraws the request, as the sign-in button does with the autofill
  // offer.
  if (failure instanceof DOMException && ["NotAllowedError", "AbortError"].includes(failure.name)) return null;
  throw failure;
}

// The options as the platform sends them, with their bytes in base64url. The browser takes whatever else is among them.
const KnownPasskeys = list(record({ id }));
/**
 * keepsOthers lets fields that are not named here, such as rpId, through to the browser.
 */
const RequestOptions = record({ challenge: id, allowCredentials: KnownPasskeys }, { keepsOthers: true });
const CreationOptions = record(
  { challenge: id, user: record({ id, name: text, displayName: text }), excludeCredentials: KnownPasskeys },
  { keepsOthers: true },
);
/**
 * The record does not describe the fields that keepsOthers lets through, so createPasskey casts
 * them to this type.
 */
type OtherCreationOptions = Omit<PublicKeyCredentialCreationOptions, keyof typeof CreationOptions.fields>;

const toDescriptors = (known: Infer<typeof KnownPasskeys>) =>
  known.map(({ id }) => ({ type: "public-key" as const, id: toBytes(id) }));

/** Asks the person for one of their passkeys; null when they choose none. */
export async function askForPasskey(
  how: Pick<CredentialRequestOptions, "mediation" | "signal"> = {},
): Promise<PasskeyAssertion | null> {
  // A failure or abort of this request is thrown to the caller; only the browser's own refusal
  // below can turn into null.
  const answer = await post("passkeys/sign-in/options", {}, how.signal);
  const { challenge, allowCredentials, ...options } = readAnswer(RequestOptions, answer);
  const publicKey = {
    ...options,
    challenge: toBytes(challenge),
    allowCredentials: toDescriptors(allowCredentials),
  };
  const credential = await navigator.credentials.get({ ...how, publicKey }).catch(unlessDismissed);
  const response = credential instanceof PublicKeyCredential ? credential.response : undefined;
  // The class checks also turn away a credential that is no passkey assertion, and so lacks the
  // fields read below.
  if (!credential || !(response instanceof AuthenticatorAssertionResponse)) return null;
  return {
    id: credential.id,
    clientDataJSON: toText(response.clientDataJSON),
    authenticatorData: toText(response.authenticatorData),
    signature: toText(response.signature),
    userHandle: toText(response.userHandle),
  };
}

export const signInWithPasskey = (assertion: PasskeyAssertion, purpose: SignInPurpose): Promise<SignInOutcome> =>
  postProof("passkeys/sign-in", { ...assertion, ...purpose });

/** Makes a passkey in this browser, for the signed-in user or the one an enrolment token names. Says whether it did. */
export async function createPasskey(enrollment?: string): Promise<boolean> {
  const answer = await post("user/passkeys/options", { enrollment });
  const { challenge, user, excludeCredentials, ...options } = readAnswer(CreationOptions, answer);
  const publicKey: PublicKeyCredentialCreationOptions = {
    ...(options as OtherCreationOptions),
    challenge: toBytes(challenge),
    user: { ...user, id: toBytes(user.id) },
    excludeCredentials: toDescriptors(excludeCredentials),
  };
  // When the authenticator already holds one of the excluded passkeys, the browser throws
  // InvalidStateError. unlessDismissed passes that on, and the callers put it into words with
  // explainBrowserFailure.
  const credential = await navigator.credentials.create({ publicKey }).catch(unlessDismissed);
  const response = credential instanceof PublicKeyCredential ? credential.response : undefined;
  if (!credential || !(response instanceof AuthenticatorAttestationResponse)) return false;
  const attestation: PasskeyAttestation = {
    id: credential.id,
    clientDataJSON: toText(response.clientDataJSON),
    attestationObject: toText(response.attestationObject),
    publicKey: toText(response.getPublicKey()),
  };
  // The browser has made the passkey by now, but it counts as added only once the platform accepts
  // it: a failure here throws instead of returning true.
  await post("user/passkeys", { ...attestation, enrollment });
  return true;
}

/** The address at which the desktop application's user adds a passkey in their own browser. */
export const requestEnrollmentUrl = async (): Promise<string> =>
  readAnswer(record({ url: text }), await post("user/passkeys/enrollment")).url;

/**
 * useAddPasskey invalidates this key after adding a passkey, so a query of the list has to use it
 * to be refreshed.
 */
export const passkeyKeys = { list: ["passkeys"] as const };

export const listPasskeys = async () => readPage(Passkey, (await apiClient.get("user/passkeys")).data, "passkeys").rows;

/**
 * The id becomes one segment of the path; unescaped, a slash in it would address something else.
 */
export const removePasskey = (id: string) => apiClient.delete(`user/passkeys/${encodeURIComponent(id)}`);
