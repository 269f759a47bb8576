/*
 * Reads and writes a payee's billing details and bank accounts, and keeps one cached copy of them
 * that doesn't go back to an older version. The query's answers, the answers to writes and the
 * copy sent with a conflict all pass through the same version check before they reach the cache.
 * Changes belong inside `usePayoutDetailsWrite`, which does this for them; the request functions
 * below it just send. Account requests carry the version they were based on, so the server can
 * notice a conflict.
 */
import { queryOptions } from "@tanstack/react-query";
import type { BeneficiarySchemaRequest } from "@/banking/beneficiary-schema";
import type { BeneficiaryPayload } from "@/banking/beneficiary-values";
import { apiClient } from "@/kernel/api/api-client";
import { fieldErrorsOf, type FieldErrors } from "@/kernel/api/failures";
import { parse, readAnswer, toSnakeCase } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useWrite, type Attempt, type WriteOptions } from "@/kernel/form/useWrite";
import { parsePayoutFailure, payoutErrorText } from "../commission/commission-failures";
import { myCommissionPath } from "../commission-paths";
import { versionRegister } from "../payouts/version-register";
import { bankFormDefaultsFrom, PayeeDetails } from "./payout-details";

const DETAILS = myCommissionPath("payout-details");
const ACCOUNTS = `${DETAILS}/bank-accounts`;
const KEY = keyOfPath(DETAILS);
const VERSION_KEY = "me:payout-details";

/** Answers arrive in any order. One of the same version is taken: a brand's decision doesn't raise it. */
function acceptPayoutDetails(incoming: PayeeDetails): PayeeDetails {
  const held = queryClient.getQueryData<PayeeDetails>(KEY);
  const versions = versionRegister(queryClient);
  // Without a cached copy the remembered version is dropped too. It would otherwise outlive a
  // cleared cache and go on turning lower versions away.
  if (!held) versions.forget(VERSION_KEY);
  // A refused answer gives way to the held copy: with 3 held, an arriving 1 returns the 3.
  return versions.accept(VERSION_KEY, incoming.version) ? incoming : (held ?? incoming);
}

const keep = (incoming: PayeeDetails) => void queryClient.setQueryData(KEY, acceptPayoutDetails(incoming));

export const payoutDetailsQuery = queryOptions({
  queryKey: KEY,
  queryFn: async ({ signal }) =>
    acceptPayoutDetails(readAnswer(PayeeDetails, await apiClient.get(DETAILS, { signal }))),
});

/** A change of the details. Its answer, or the server's copy that comes with a conflict, shows at once. */
export function usePayoutDetailsWrite<Input>({ write, ...options }: WriteOptions<Input, { data: unknown }>) {
  // The caller's options come after `failure`, so they can bring their own wording, but `write`
  // comes last and stays wrapped.
  return useWrite<Input, { data: unknown }>({
    failure: payoutErrorText,
    ...options,
    async write(input, attempt) {
      try {
        const answer = await write(input, attempt);
        keep(readAnswer(PayeeDetails, answer));
        return answer;
      } catch (failure) {
        const { code, data } = parsePayoutFailure(failure);
        // A coded refusal is a definite answer, so nothing is read again. Without a code it is
        // unclear whether the change was stored, for instance when the connection dropped, so the
        // details are fetched anew.
        if (code === "version_conflict" && data) keep(parse(PayeeDetails, data));
        else if (!code) void queryClient.invalidateQueries({ queryKey: KEY });
        // The failure still has to reach `useWrite`; swallowing it would make the write look
        // successful.
        throw failure;
      }
    },
  });
}

/** A refusal's messages, under the names that `rename` gives the server's fields. */
export function refusedFields(failure: unknown, rename: (name: string) => string): FieldErrors | undefined {
  const { field } = parsePayoutFailure(failure);
  // Messages by field win over a single named field, which gets the refusal's general text. With
  // neither, the result is undefined, not an empty object.
  const said = fieldErrorsOf(failure) ?? (field ? { [field]: payoutErrorText(failure) } : undefined);
  return said && Object.fromEntries(Object.entries(said).map(([name, message]) => [rename(name), message]));
}

export const savePayeeBilling = (body: object, attempt: Attempt) => apiClient.put(`${DETAILS}/billing`, body, attempt);

export const loadPayoutBankSchema = async (request: BeneficiarySchemaRequest, signal: AbortSignal) =>
  (await apiClient.post(`${ACCOUNTS}/schema`, request, { signal })).data;

const accountPath = (id: string) => `${ACCOUNTS}/${encodeURIComponent(id)}`;

/** Adds an account or, with an id, replaces that one's details. */
export function savePayoutBankAccount(
  id: string | undefined,
  form: BeneficiaryPayload,
  version: number,
  attempt: Attempt,
) {
  // `fields` and `expected_version` follow the spread, so a converted key of the same name can't
  // replace them.
  const body = { ...toSnakeCase(bankFormDefaultsFrom(form)), fields: form.beneficiary, expected_version: version };
  return id ? apiClient.put(accountPath(id), body, attempt) : apiClient.post(ACCOUNTS, body, attempt);
}

export const removePayoutBankAccount = (id: string, version: number, attempt: Attempt) =>
  apiClient.delete(accountPath(id), { ...attempt, data: { expected_version: version } });
