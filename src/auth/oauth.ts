import { apiClient } from "@/kernel/api/api-client";
import { toQueryText, type QueryParams } from "@/kernel/api/address";
import { JSON_API } from "@/kernel/api/headers";
import type { AppleSignIn, CodeSignIn } from "../../app/desktop/records";
import { postAttributes } from "./page/post-attributes";

const postForm = (path: string, fields: QueryParams) =>
  apiClient.post<unknown>(path, toQueryText(fields), {
    skipUnauthorizedRedirect: true,
    headers: { Accept: JSON_API, "Content-Type": "application/x-www-form-urlencoded" },
  });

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

export interface SignInOutcome {
  returnUrl?: string;
}

/** Posts the proof of who somebody is. */
export const postProof = async (path: string, attributes: object): Promise<SignInOutcome> =>
  (await postAttributes<{ data: SignInOutcome }>(path, attributes)).data;

export const postAppleCredential = (credential: AppleCredential, purpose: SignInPurpose) =>
  postProof("/oauth/apple", { ...credential, ...purpose });
