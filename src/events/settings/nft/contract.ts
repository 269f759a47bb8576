/*
 * Reads, saves and deploys an event's NFT contract and reports which of its interactions are
 * pending. `FormValues` describes what the user edits, and `Contract` adds the status that the
 * server sends. A missing contract becomes null in the query, and `contractValuesOf` turns that
 * null into the starting values of a new form. The save gives back a list of problems, empty when
 * it reports none.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { errorItemsOf, failureMessage } from "@/kernel/api/failures";
import { textOr } from "@/kernel/api/fallback-fields";
import { isObject, readRecord, readText, toNumberOr } from "@/kernel/api/loose-values";
import { contentOf, field, flag, parse, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * The fallbacks double as the defaults of a new contract: "ethereum", "buy" and royalties of 5.
 * The `??` replaces only null and undefined, so royalties of 0 stay 0.
 */
const FormValues = record({
  name: text,
  symbol: text,
  networkType: textOr("ethereum"),
  /** The wallet that owns the contract. */
  address: text,
  mintTime: textOr("buy"),
  image: text,
  description: text,
  tokenName: text,
  externalUrl: text,
  afterScan: flag,
  afterScanImage: text,
  afterScanDescription: text,
  afterScanTokenName: text,
  afterScanExternalUrl: text,
  /** In per cent. */
  secondarySalesRoyalties: field((value) => toNumberOr(value ?? 5, 5)),
});
export type NftContractFormValues = Infer<typeof FormValues>;

/**
 * Built from the form's own fields, so a field added there is read from the server as well.
 */
const Contract = record({ ...FormValues.fields, status: textOr("not-ready") });
type Contract = Infer<typeof Contract>;

export const contractValuesOf = (contract: Contract | null): NftContractFormValues => parse(FormValues, contract ?? {});

export const contractPath = (eventId: string) => `events/${eventId}/contract`;

const NOT_FOUND = "Contract not found";
/**
 * The text must match exactly, either as the failure's message or as the `details` of one of its
 * items.
 */
const saysNotFound = (failure: unknown) =>
  failureMessage(failure) === NOT_FOUND || errorItemsOf(failure).some(({ details }) => details === NOT_FOUND);

/** Null for an event without a contract. */
export const contractQuery = (eventId: string) =>
  queryOptions({
    queryKey: keyOfPath(contractPath(eventId)),
    // Only the not-found answer turns into null. Other failures are rejected again, so the query
    // still ends in an error for them.
    queryFn: ({ signal }) =>
      apiClient.get(contractPath(eventId), { signal }).then(
        (answer) => readAnswer(Contract, answer),
        (failure: unknown) => (saysNotFound(failure) ? null : Promise.reject(failure)),
      ),
  });

export type PendingInteractions = Record<string, "pending">;

/** The interactions come as a list, or keyed. */
export function pendingInteractionsOf(resource: unknown): PendingInteractions {
  // `Object.values` treats a list and a keyed object alike. Interactions "deploy" with status
  // "new" and "token-metadata-update" with another status such as "done" give { deploy: "pending"
  // }; several pending ones with the same action become one key.
  const all = Object.values(readRecord(resource).attributes ?? {}).map(readRecord);
  const pending = all.filter(({ status }) => status === "new" || status === "pending");
  return Object.fromEntries(pending.map(({ action }) => [action, "pending"]));
}

export const interactionsQuery = (eventId: string) =>
  recordQuery({ path: `${contractPath(eventId)}/interactions`, of: field(pendingInteractionsOf) });

/**
 * Walks nested messages down to their texts: { name: ["Too long"], symbol: "Taken" } gives "Too
 * long" and "Taken". A message that can't be read gives an empty text, not an empty list, so the
 * problem still counts.
 */
const messagesIn = (message: unknown): string[] =>
  typeof message === "object" && message ? Object.values(message).flatMap(messagesIn) : [readText(message) ?? ""];

/** What a save's answer says went wrong with the contract, then with its token. */
export function contractSaveProblems(result: unknown): string[] {
  // The two parts may lie on the result itself or in its attributes; where both have one, the
  // attributes win because they are spread last.
  const { contractUpdate, tokenUpdate } = { ...readRecord(result), ...readRecord(readRecord(result).attributes) };
  return [contractUpdate, tokenUpdate].flatMap((part) =>
    isObject(part) && part.error ? messagesIn(part.message) : [],
  );
}

/** Gives the problems: the server answers with success also where a part of the save has failed. */
export async function saveContract(eventId: string, isNew: boolean, data: NftContractFormValues, attempt: Attempt) {
  const answer = await apiClient[isNew ? "post" : "put"](contractPath(eventId), { data }, attempt);
  return contractSaveProblems(contentOf(answer.data));
}

/**
 * Sends no contract values, so unsaved changes in the form take no part in the deployment.
 */
export const deployEventContract = (eventId: string, attempt: Attempt) =>
  apiClient.post(`${contractPath(eventId)}/deploy`, undefined, attempt);
