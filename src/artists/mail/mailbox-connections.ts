import { id, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

const STATUSES = ["active", "paused", "error", "disconnected"];
const PROVIDERS = ["google", "microsoft"];

const MailboxConnection = record({
  id,
  provider: text,
  status: text,
  emailAddress: optional(text),
  displayName: optional(text),
  lastSyncedAt: moment,
  /** The notetaker also joins the calls of a calendar that is "connected". */
  recallCalendarState: optional(record({ state: text })),
});
export type MailboxConnection = Infer<typeof MailboxConnection>;

/** The mailboxes that Orin reads for a brand. */
export const mailboxConnectionsQuery = (brandId: string) =>
  listQuery({ path: `brand/${brandId}/mailbox-connections`, of: MailboxConnection });

/** Nothing for one that the server gives no name. */
export const mailboxName = ({ emailAddress, displayName }: Pick<MailboxConnection, "emailAddress" | "displayName">) =>
  emailAddress || displayName || undefined;

export const connectionStatus = ({ status }: MailboxConnection): string =>
  STATUSES.includes(status) ? status : "error";

/** The word of a provider that has one here. */
export const knownProvider = ({ provider }: MailboxConnection): string | undefined =>
  PROVIDERS.find((known) => known === provider.toLowerCase());

export const hasCalendar = ({ recallCalendarState }: MailboxConnection): boolean =>
  recallCalendarState?.state === "connected";
