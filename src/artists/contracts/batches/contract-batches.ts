import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { SOURCES } from "../contract-sources";

const ContractBatchItem = record({
  /** The recipient's. */
  id,
  name: text,
  status: text,
  /** Why there is no contract, or why it wasn't sent. */
  errorCode: optional(text),
  contractId: optional(id),
  contractStatus: optional(text),
});
export type ContractBatchItem = Infer<typeof ContractBatchItem>;

/** In the order in which they are told. */
export const BATCH_COUNTS = ["sent", "drafted", "uncertain", "failed", "skipped", "waiting"] as const;

export const ContractBatch = record({
  id,
  /** Where the recipients come from: "booking", "trader" or "supplier". */
  sourceKind: text,
  templateId: text,
  templateName: text,
  /** Each contract is sent for signing; else they are kept as drafts. */
  send: trueUnlessDenied,
  /** "not_started" when it never began. */
  status: text,
  recipientCount: number,
  counts: record({
    sent: number,
    drafted: number,
    uncertain: number,
    failed: number,
    skipped: number,
    waiting: number,
  }),
  contracts: list(ContractBatchItem),
  createdAt: moment,
  finishedAt: moment,
});
export type ContractBatch = Infer<typeof ContractBatch>;

export const ContractBatchPreview = record({
  templateName: text,
  counts: record({ noEmail: number, needsDetails: number, hasContract: number, notFound: number }),
  contracts: list(
    record({
      id,
      name: text,
      hasContract: flag,
      /** Why the contract can't be made as asked. */
      problem: optional(text),
      feeCents: optional(number),
      currency: text,
      /** The details that nobody has entered yet. */
      missing: list(text),
    }),
  ),
});
export type ContractBatchPreview = Infer<typeof ContractBatchPreview>;

export const batchesPath = (eventId: string): string => `event/${eventId}/contract-batches`;

export const batchesQuery = (eventId: string) => listQuery({ path: batchesPath(eventId), of: ContractBatch });

export const batchQuery = (eventId: string, batchId: string) =>
  recordQuery({ path: `${batchesPath(eventId)}/${batchId}`, of: ContractBatch });

export const isWorking = ({ status, finishedAt }: Pick<ContractBatch, "status" | "finishedAt">): boolean =>
  status !== "not_started" && !finishedAt;

/** Hundreds of emails take their time. */
export const BATCH_PATIENCE = 15 * 60_000;

export const doneCount = ({ recipientCount, counts }: Pick<ContractBatch, "recipientCount" | "counts">): number =>
  recipientCount - counts.waiting;

/** Whose contract may not have arrived, wasn't made, or still is a draft although it was to be sent. */
export const needsALook = ({ send, contracts }: Pick<ContractBatch, "send" | "contracts">): number =>
  contracts.filter(
    ({ status, contractStatus }) =>
      /^(uncertain|failed)$/.test(status) || (send && status === "drafted" && contractStatus === "draft"),
  ).length;

/** Who has a contract that still waits for them is sent it again; those without one get one. */
export function toTryAgain({ contracts }: Pick<ContractBatch, "contracts">) {
  const missed = contracts.filter(({ status }) => status === "uncertain" || status === "failed");
  return {
    contractIds: missed.flatMap(({ contractId, contractStatus: status }) =>
      contractId && (!status || status === "sent") ? contractId : [],
    ),
    recipientIds: missed.flatMap((item) => (item.contractId || item.errorCode === "not_found" ? [] : item.id)),
  };
}

/** The kinds of recipients, with where they stand among the sources and the templates that fit them. */
export const BATCH_SOURCES = {
  booking: { from: SOURCES.performer, kinds: ["performer", "speaker"] },
  trader: { from: SOURCES.trader, kinds: ["trader"] },
  supplier: { from: SOURCES.supplier, kinds: ["supplier"] },
} as const;
export type BatchSource = keyof typeof BATCH_SOURCES;

export interface BatchInput {
  source: BatchSource;
  recipientIds: string[];
  templateId: string;
  send: boolean;
}
