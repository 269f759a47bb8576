/*
 * Talks to the server about the second factor: its status, the authenticator set-up, the phone
 * number, and the codes asked for while signing in. Nearly all account settings calls go through
 * `read`, which insists on an attributes object and turns failures into an error with a text to
 * show. The two sign-in calls bypass it and let the client's own failure through, because their
 * page has to see what kind it was. Fallback texts are translated on each call, so they follow the
 * current language.
 */
import i18next from "i18next";
import { apiClient, type ClientOptions } from "@/kernel/api/api-client";
import { isObject } from "@/kernel/api/loose-values";
import { serverMessageOf } from "./page/failure";

export interface TwoFactorStatus {
  /** 1 while a sign-in needs a second factor. */
  status: 0 | 1;
  secretConfigured: boolean;
  phone: string;
  phoneVerified: boolean;
  /** Text messages can be sent in this environment. */
  smsAvailable: boolean;
}

export interface AuthenticatorSetup {
  /** The address of the picture that an authenticator app scans. */
  qr: string;
  secret: string;
}

export interface PhoneCodeSent {
  message: string;
  /** Shown to the person where no text messages can be sent. */
  devCode?: string;
}

const BASE = "/user/two-factor-auth";

const post = (path: string, attributes: object, options?: ClientOptions) =>
  apiClient.post<unknown>(path, { data: { attributes } }, options);

const textOf = (value: unknown): string => (typeof value === "string" ? value : "");

// While signing in, a 401 may only mean a wrong code: the page decides whether the session is over.
const signingIn = { skipUnauthorizedRedirect: true };

/**
 * The invitation token is sent only when it is not empty.
 */
export async function verifyTwoFactorCode(verificationCode: string, invitationToken?: string): Promise<unknown> {
  return (await post(`${BASE}/verify`, { verificationCode, ...(invitationToken && { invitationToken }) }, signingIn))
    .data;
}

export async function sendTwoFactorSms(): Promise<unknown> {
  return (await apiClient.post(`${BASE}/code-via-sms`, undefined, signingIn)).data;
}

/** The attributes and message of an answer; a failure carries the server's words, else the given ones. */
async function read(request: Promise<{ data: unknown }>, ownMessage: string) {
  const { data: body } = await request.catch((cause: unknown) => {
    // The first failure is kept as `cause`, so its details are not lost behind the message.
    throw new Error(serverMessageOf(cause) ?? ownMessage, { cause });
  });
  // A body without a `data` key stands in for it, so `{ attributes }` is read just like `{ data: {
  // attributes } }`. The message comes from the top level in both cases.
  const { data = body, message } = isObject(body) ? body : { data: undefined, message: undefined };
  const attributes = isObject(data) ? data.attributes : undefined;
  // A successful status is not enough: without attributes the call fails with the caller's own
  // text.
  if (!isObject(attributes)) throw new Error(ownMessage);
  return { attributes, message: textOf(message) };
}

/**
 * Converts each field, so a missing or mistyped one gets a default instead of reaching the page.
 * For the status, "1" becomes 1, while 2 and "on" become 0.
 */
export async function fetchTwoFactorStatus(): Promise<TwoFactorStatus> {
  const { attributes } = await read(apiClient.get(`${BASE}/status`), i18next.t("auth:twoFactor.requestFailed.status"));
  return {
    status: Number(attributes.status) === 1 ? 1 : 0,
    secretConfigured: Boolean(attributes.secretConfigured),
    phone: textOf(attributes.phone),
    phoneVerified: Boolean(attributes.phoneVerified),
    smsAvailable: Boolean(attributes.smsAvailable),
  };
}

export async function createAuthenticatorSetup(password: string, reset = false): Promise<AuthenticatorSetup> {
  const failed = i18next.t("auth:twoFactor.requestFailed.setup");
  const { attributes } = await read(post(`${BASE}/secret`, { password, reset }), failed);
  const setup = { qr: textOf(attributes.qr), secret: textOf(attributes.secret) };
  // Picture and secret are needed together, so an answer with just one of them is a failure.
  if (!setup.qr || !setup.secret) throw new Error(failed);
  return setup;
}

/**
 * The answer's content is not used, but going through `read` makes the promise reject when the
 * server refuses or sends no attributes.
 */
export async function setTwoFactorStatus(change: { password: string; status: 0 | 1; verificationCode?: string }) {
  await read(post(`${BASE}/status`, change), i18next.t("auth:twoFactor.requestFailed.update"));
}

export async function savePhoneNumber(number: string): Promise<void> {
  await read(post("/user/phone", { number }), i18next.t("auth:twoFactor.requestFailed.savePhone"));
}

/**
 * Posts an empty set of attributes to the path that `verifyPhoneNumber` also uses; there the code
 * and password in the body make it a check instead of a request for a code.
 */
export async function sendPhoneVerificationCode(): Promise<PhoneCodeSent> {
  const { attributes, message } = await read(
    post("/user/phone/verify", {}),
    i18next.t("auth:twoFactor.requestFailed.sendCode"),
  );
  // An empty code counts as none, so `devCode` is present only when there is something to show.
  const devCode = textOf(attributes.devCode);
  return {
    message: message.trim() ? message : i18next.t("auth:twoFactor.verificationCodeSent"),
    ...(devCode && { devCode }),
  };
}

export async function verifyPhoneNumber(code: string, password: string): Promise<void> {
  await read(post("/user/phone/verify", { code, password }), i18next.t("auth:twoFactor.requestFailed.verifyPhone"));
}

export async function clearPhoneVerification(password: string): Promise<void> {
  await read(
    post("/user/phone/clear-verification", { password }),
    i18next.t("auth:twoFactor.requestFailed.removeBackup"),
  );
}
