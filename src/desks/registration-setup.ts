/*
 * Describes the registration settings of an event as the server sends them, and reads and saves
 * them. The view is parsed from one path, the setup within it is patched below that path, and a
 * successful save refreshes the view. The version read with the setup has to come back with each
 * save.
 */
import { apiClient } from "@/kernel/api/api-client";
import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { Organiser } from "@/portals/OrganiserMark";
import { toServerBody } from "@/workspace/collection";
import { useRegistrationLabels } from "./useRegistrationLabels";

/** Where somebody without a ticket buys one. */
export const WalkUp = record({
  url: text,
  /** "quick_buy" or the event's page. */
  kind: text,
});
export type WalkUp = Infer<typeof WalkUp>;

export const RegistrationSetup = record({
  /** "a6" or "cr80", the size of a card. */
  badgeSize: textOr("a6"),
  /** The checkout question whose answer stands on the badge. */
  questionId: optional(text),
  printOnCheckIn: trueUnlessDenied,
  /** At a kiosk. */
  emailLookup: flag,
  version: number,
});
export type RegistrationSetup = Infer<typeof RegistrationSetup>;

export const RegistrationView = record({
  setup: RegistrationSetup,
  counts: record({ deskCheckIns: number, badges: number, reprints: number }),
  questions: list(record({ id, label: text })),
  look: record({ organiser: optional(Organiser), eventName: text }),
  walkUp: WalkUp,
});
export type RegistrationView = Infer<typeof RegistrationView>;

const pathOf = (eventId: string) => `event/${eventId}/registration`;
/**
 * Counts as stale at once, so a screen that opens later asks again instead of relying on cached
 * counts or an outdated `version`.
 */
export const registrationQuery = (eventId: string) => ({
  ...recordQuery({ path: pathOf(eventId), of: RegistrationView }),
  staleTime: 0,
});

export function useSaveRegistrationSetup(eventId: string) {
  const { t, errorText } = useRegistrationLabels();
  return useWrite({
    // The version is taken out of the changes and sent as `expected_version`: it tells the server
    // which state was edited and isn't a setting itself.
    write: ({ version, ...changes }: RegistrationSetup, attempt) =>
      apiClient.patch(`${pathOf(eventId)}/setup`, { ...toServerBody(changes), expected_version: version }, attempt),
    refreshes: { path: pathOf(eventId) },
    success: t("setup.saved"),
    failure: errorText,
  });
}
