import { apiClient } from "@/kernel/api/api-client";
import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { dictionary, flag, id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { useWrite } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { TradeFee } from "./traders";
import { useTraderLabels } from "./useTraderLabels";

/** What businesses are asked beside the usual. */
export const TradeQuestion = record({
  /** The server's, once it is saved. */
  id: optional(text),
  label: text,
  /** "short_text", "long_text", "yes_no" or "choice". */
  kind: textOr("short_text"),
  required: flag,
  /** Of a choice. */
  options: list(text),
});
export type TradeQuestion = Infer<typeof TradeQuestion>;

export const TraderSettings = record({
  /** Above the form with which businesses apply. */
  applicationIntro: optional(text),
  applicationQuestions: list(TradeQuestion),
  /** "event" for the tax of the event's tickets, or "class" for one of its tax classes. */
  feeTaxMode: textOr("event"),
  feeTaxClassId: optional(id),
  contractTerms: optional(text),
  /** What traders are sent, by the decision. */
  emailTemplates: dictionary(record({ subject: text, body: text })),
  /** The other dates of the series that one application covers. */
  seriesEventIds: list(id),
  directoryDefaultView: oneOf("grid", "list"),
  directoryIntro: optional(text),
  directoryShowPitch: trueUnlessDenied,
  version: number,
});
export type TraderSettings = Infer<typeof TraderSettings>;

/** When traders may arrive. */
const LoadInSlot = record({
  id,
  label: optional(text),
  /** Moments; people read and write them on the event's own clock. */
  startsAt: text,
  endsAt: text,
  capacity: number,
  bookedCount: number,
});
export type LoadInSlot = Infer<typeof LoadInSlot>;

/** How many dates one application can cover, that of the event among them. */
export const MOST_SERIES_DATES = 20;

const TraderSetup = record({
  /** The page on which businesses apply, for as long as it takes applications. */
  application: record({ isOpen: flag, url: optional(text) }),
  settings: TraderSettings,
  taxClasses: list(record({ id, name: text })),
  fees: list(TradeFee),
  loadInSlots: list(LoadInSlot),
  /** The other dates of the event's series. */
  seriesCandidates: list(record({ eventId: id, date: text, name: text })),
});
export type TraderSetup = Infer<typeof TraderSetup>;

const pathOf = (eventId: string) => `event/${eventId}/trade-setup`;

export const traderSetupQuery = (eventId: string) => recordQuery({ path: pathOf(eventId), of: TraderSetup });

/** Nobody applies to an event that is cancelled or over, unless other dates of its series take applications, too. */
export const mayTakeApplications = (event: Event, settings?: TraderSettings): boolean =>
  !isEventCancelled(event) && (!isEventPast(event) || !!settings?.seriesEventIds.length);

type NewFee = Omit<TradeFee, "id" | "version">;
type NewSlot = Omit<LoadInSlot, "id" | "bookedCount">;

export function useTraderSetupActions(eventId: string) {
  const { vendorsT: t, errorMessage } = useTraderLabels();
  const path = pathOf(eventId);
  const shared = {
    refreshes: { path: [path, `event/${eventId}/sales-vendors`] },
    failure: errorMessage,
    success: t("toasts.saved"),
  };
  return {
    updateSettings: useWrite({
      ...shared,
      write: ({ version, seriesEventIds, ...changes }: Partial<TraderSettings> & { version: number }, attempt) => {
        const dates = seriesEventIds && { series_event_ids: seriesEventIds.map(Number) };
        return apiClient.patch(
          `${path}/settings`,
          { ...toServerBody(changes), ...dates, expected_version: version },
          attempt,
        );
      },
    }),
    /** Takes applications, at a new address if the old one is to end. */
    open: useWrite({
      ...shared,
      success: t("toasts.opened"),
      write: ({ version, newLink }: { version: number; newLink: boolean }, attempt) =>
        apiClient.post(`${path}/open`, { expected_version: version, new_link: newLink }, attempt),
    }),
    close: useWrite({
      ...shared,
      success: t("toasts.closed"),
      write: (version: number, attempt) => apiClient.post(`${path}/close`, { expected_version: version }, attempt),
    }),
    addFee: useWrite({
      ...shared,
      write: (fee: NewFee, attempt) => apiClient.post(`${path}/fees`, toServerBody(fee), attempt),
    }),
    updateFee: useWrite({
      ...shared,
      write: ({ fee, input }: { fee: TradeFee; input: Partial<NewFee> }, attempt) =>
        apiClient.patch(`${path}/fees/${fee.id}`, { ...toServerBody(input), expected_version: fee.version }, attempt),
    }),
    removeFee: useWrite({
      ...shared,
      write: (fee: TradeFee, attempt) =>
        apiClient.delete(`${path}/fees/${fee.id}`, { ...attempt, params: { expected_version: fee.version } }),
    }),
    addSlot: useWrite({
      ...shared,
      write: (slot: NewSlot, attempt) => apiClient.post(`${path}/load-in-slots`, toServerBody(slot), attempt),
    }),
    updateSlot: useWrite({
      ...shared,
      write: ({ slotId, input }: { slotId: string; input: Partial<NewSlot> }, attempt) =>
        apiClient.patch(`${path}/load-in-slots/${slotId}`, toServerBody(input), attempt),
    }),
    removeSlot: useWrite({
      ...shared,
      write: (slotId: string, attempt) => apiClient.delete(`${path}/load-in-slots/${slotId}`, attempt),
    }),
  };
}
