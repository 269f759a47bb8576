/*
 * Makes the HTTP requests of sign-up, from the first account check to the team invitations, and
 * reads their answers into plain values. Requests sent with `own` are those that can run before
 * anybody is signed in; the others leave the client's handling of a 401 as it is. Most callers get
 * the response body as it came, while the code request and the configuration are normalised first,
 * so missing fields have a defined meaning.
 */
import { useQuery } from "@tanstack/react-query";
import i18next from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { toNumberOr } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { readAnswer, record, text } from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";

// The affiliate's cookies travel with every request of the HTTP client.

export interface SignupDocument {
  data: { type?: string; attributes?: Record<string, unknown> };
}

interface Created<Attributes = Record<string, unknown>> {
  data: { id: string | number; attributes?: Attributes };
}

interface SignupCodeRequest {
  codeSent: boolean;
  /** Seconds until another code may be asked for. */
  resendAfter: number;
  /**
   * Seconds too; undefined when the answer gives no usable number or zero.
   */
  expiresIn?: number;
}

export interface TeamInvitationRow {
  email: string;
  role: string;
}

export const SIGNUP_CODE_RESEND_DEFAULT = 60;

// Nobody is signed in yet for most of these, so a 401 ends no session.
const own = { skipUnauthorizedRedirect: true };

/**
 * Adds the interface language to the attributes unless the caller has set one. The document is
 * copied rather than changed, and it is returned as it is when it has no attributes or no language
 * is known yet.
 */
function withLanguage(document: SignupDocument): SignupDocument {
  const language = i18next.language;
  const { attributes } = document.data;
  if (!language || !attributes || attributes.language) return document;
  return { ...document, data: { ...document.data, attributes: { ...attributes, language } } };
}

/** Succeeds when the address has an account. */
export async function requestDashboardAccess(email: string, botProtectionToken?: string): Promise<unknown> {
  // An empty or absent token leaves the key out of the request altogether.
  const attributes = { email, ...(botProtectionToken && { botProtectionToken }) };
  return (await apiClient.post("signup/request-dashboard-access/", { data: { attributes } }, own)).data;
}

export const createSignupCustomer = async (document: SignupDocument) =>
  (await apiClient.post<Created>("signup/new-customer", withLanguage(document), own)).data;

/**
 * Reads the answer leniently, so an empty body still counts as a code sent. Only an explicit
 * `codeSent: false` says otherwise, and a wait that is missing, zero or negative becomes the
 * default of 60 seconds.
 */
export async function requestSignupCode(document: SignupDocument): Promise<SignupCodeRequest> {
  const { data } = await apiClient.post<Partial<Created> | undefined>(
    "signup/new-customer/request-code",
    document,
    own,
  );
  const { codeSent, resendAfter, expiresIn } = data?.data?.attributes ?? {};
  return {
    codeSent: codeSent !== false,
    resendAfter: toNumberOr(resendAfter) > 0 ? toNumberOr(resendAfter) : SIGNUP_CODE_RESEND_DEFAULT,
    expiresIn: toNumberOr(expiresIn) || undefined,
  };
}

export const createSignupBrand = async (document: SignupDocument, attempt: Attempt) =>
  (await apiClient.post<Created>("signup/new-brand", withLanguage(document), attempt)).data;

export const updateSignupCustomer = async (document: SignupDocument) =>
  (await apiClient.put<Created>("signup/update-customer", document)).data;

const fetchSignupConfig = async () =>
  readAnswer(record({ signupAuthCodeEnabled: onlyTrue }), await apiClient.get("signup/config", own));

export async function sendSignupTeamInvitations(brandId: string | number, rows: TeamInvitationRow[]): Promise<unknown> {
  // Picks the two fields by name, so anything else that a row object carries is not sent.
  const attributes = rows.map(({ email, role }) => ({ email, role }));
  const document = { data: { type: "organization", brandId: Number(brandId), attributes } };
  return (await apiClient.post("signup/team-invitation", document)).data;
}

/** `code` has two letters, in lower case. */
const PayoutCountry = record({ code: text, name: text });

/**
 * Passing `params` replaces the default filter rather than adding to it.
 */
export const fetchStripeCountries = async (params: Record<string, string> = { filter: "stripe" }) =>
  readPage(PayoutCountry, (await apiClient.get("countries/", { params })).data).rows;

/** Whether addresses are confirmed by an e-mailed code; undefined until that is known. */
export function useIsActivationOn(): boolean | undefined {
  // The `always` network mode keeps the query from pausing while the browser reports itself
  // offline, which would leave it pending. Together with `retry: false` this settles quickly, and
  // a failed request reads as false, meaning no activation step.
  const { data, isPending } = useQuery({
    queryKey: ["signup", "config"],
    queryFn: fetchSignupConfig,
    retry: false,
    networkMode: "always",
  });
  return isPending ? undefined : data?.signupAuthCodeEnabled === true;
}
