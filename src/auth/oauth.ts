import { apiClient } from "@/kernel/api/api-client";
import { toQueryText, type QueryParams } from "@/kernel/api/address";
import { JSON_API } from "@/kernel/api/headers";
import { readSaved, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { awaitsSecondFactor } from "@/kernel/api/second-factor";
import type { AppleSignIn, CodeSignIn } from "../../app/desktop/records";
import { postAttributes } from "./page/post-attributes";

/** Whoever still has to enter a code is accepted: the session's check then asks for it. */
function unlessCodeIsMissing(refusal: unknown): { data: unknown } {
  if (!awaitsSecondFactor(refusal)) throw refusal;
  return { data: null };
}

const postForm = (path: string, fields: QueryParams) =>
  apiClient
    .post(path, toQueryText(fields), {
      skipUnauthorizedRedirect: true,
      headers: { Accept: JSON_API, "Content-Type": "application/x-www-form-urlencoded" },
    })
    .catch(unlessCodeIsMissing);

export const postGoogleCredential = (credential: string, invitationToken?: string, extra: QueryParams = {}) =>
  postForm("/oauth/google/cb", { credential, invitationToken: invitationToken || undefined, ...extra });

export const postGoogleDesktopCode = ({ code, code_verifier, redirect_uri }: CodeSignIn, invitationToken?: string) =>
  postForm("/oauth/google/desktop_cb", {
    code,
    code_verifier,
    redirect_uri,
    invitationToken: invitationToken || undefined,
  });

export const deleteGoogleLink = () => apiClient.delete<unknown>("/oauth/google");

export type AppleCredential = AppleSignIn;

/** What a sign-in through a provider or a passkey is for, beside signing in. */
export interface SignInPurpose {
  invitationToken?: string;
  /** The desktop application has asked: no session opens here, and the answer says how to get back. */
  desktopRequest?: string;
}

const SignInOutcome = record(whereSent({ returnUrl: text }));
export type SignInOutcome = Infer<typeof SignInOutcome>;

/** Posts the proof of who somebody is. */
export const postProof = async (path: string, attributes: object): Promise<SignInOutcome> =>
  readSaved(SignInOutcome, await postAttributes(path, attributes).catch(unlessCodeIsMissing), {});

export const postAppleCredential = (credential: AppleCredential, purpose: SignInPurpose) =>
  postProof("/oauth/apple", { ...credential, ...purpose });
