import { apiClient } from "@/kernel/api/api-client";
import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, parse, readSaved, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { traderDirectoryKeys } from "../trader-directory";
import { useToldByEmail } from "./useToldByEmail";
import { useTraderLabels } from "../useTraderLabels";

const TraderListing = record({
  name: text,
  description: text,
  kind: text,
  /** The words that people can filter by. */
  tags: list(text),
  website: text,
  instagram: text,
});
export type TraderListing = Infer<typeof TraderListing>;

const DirectoryRow = record({
  salesVendorId: id,
  businessName: text,
  kind: text,
  status: textOr("none"),
  inDirectory: flag,
  /** The trader has changed a listing that people still see as it was. */
  hasChanges: flag,
  /** The newest listing, as the trader wrote it. */
  draft: optional(TraderListing),
  /** As people see it. */
  published: optional(TraderListing),
  publishedAt: optional(text),
  /** What the trader was asked to change. */
  note: optional(text),
  history: list(record({ kind: text, actor: textOr("system"), at: text })),
  /** Whether the trader has heard of it, where an email was wished for. */
  emailSent: trueUnlessDenied,
  version: number,
});
export type DirectoryRow = Infer<typeof DirectoryRow>;

const Counts = record({ toReview: number, published: number, notListed: number });

/** Nothing until the list has arrived. */
export const countsIn = (meta: Record<string, unknown> | undefined) => meta && parse(Counts, meta.counts);

const pathOf = (eventId: string) => `event/${eventId}/trader-directory`;

export const directoryQuery = (eventId: string) => pagedQuery({ path: pathOf(eventId), of: DirectoryRow });

/** `onChange` gets the listing as it is then, if the answer holds it: it may have left the part of the list that is shown. */
export function useDirectoryActions(eventId: string, row: DirectoryRow, onChange: (row?: DirectoryRow) => void) {
  const { t, errorMessage } = useTraderLabels();
  const told = useToldByEmail();
  const path = `${pathOf(eventId)}/${row.salesVendorId}`;
  const name = row.draft?.name || row.businessName;
  const current = { expected_version: row.version };
  const shared = {
    refreshes: { path: pathOf(eventId), queryKey: traderDirectoryKeys.share(eventId) },
    failure: errorMessage,
    onSuccess: onChange,
  };
  const read = (answer: { data: unknown }) => readSaved(DirectoryRow, answer, undefined);
  return {
    save: useWrite({
      ...shared,
      success: t("directory.toasts.saved"),
      write: async ({ listing, version }: { listing: Partial<TraderListing>; version: number }, attempt) =>
        read(await apiClient.patch(path, { ...toServerBody(listing), expected_version: version }, attempt)),
    }),
    publish: useWrite({
      ...shared,
      success: t("directory.toasts.publish", { name }),
      write: async (_: void, attempt) => read(await apiClient.post(`${path}/publish`, current, attempt)),
    }),
    hide: useWrite({
      ...shared,
      success: t("directory.toasts.hide", { name }),
      confirm: {
        title: t("directory.hide.title", { name }),
        message: t("directory.hide.body"),
        confirmLabel: t("directory.actions.hide"),
        tone: "danger",
      },
      write: async (_: void, attempt) => read(await apiClient.post(`${path}/hide`, current, attempt)),
    }),
    askChanges: useWrite({
      ...shared,
      success: (saved) => told(saved?.emailSent !== false, t("directory.toasts.ask_changes", { name })),
      isLetter: true,
      once: (question: { note: string; notify: boolean }) => [row.salesVendorId, row.draft, question],
      write: async (question, attempt) =>
        read(await apiClient.post(`${path}/ask-changes`, { ...question, ...current }, attempt)),
    }),
  };
}
