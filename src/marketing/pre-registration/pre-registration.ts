/*
 * Holds the shape of the pre-registration settings and prizes, their queries, and the conversion
 * between the server's record and the form's values. The server lists only the actions that are
 * on, while the form needs fields for every action it offers, so the list is spread into flat keys
 * on the way in and gathered again on the way out. Dates change between the API's clock format and
 * the field's on the same two ways. validateDates works on the form's side.
 */
import type { TFunction } from "i18next";
import { flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { toApiClock, toFieldClock } from "../promotions/wall-clock";

/**
 * Sets the order on the page and in the saved body. Both conversions go through this list, so an
 * action that isn't in it is neither shown nor sent. Only entries with hasUrl get an address.
 */
export const SOCIAL_ACTIONS = [
  { action: "facebook_share", label: "shareOnFacebook" },
  { action: "messenger", label: "shareInMessenger" },
  { action: "twitter", label: "tweetToFollowers" },
  { action: "spotify", label: "connectToSpotify" },
  { action: "shared_url", label: "shareWithPersonalLink" },
  { action: "facebook_going", label: "setGoingOnFacebook", hasUrl: true },
  { action: "facebook_follow", label: "followOnFacebook", hasUrl: true },
  { action: "instagram_follow", label: "followOnInstagram", hasUrl: true },
  { action: "tiktok_follow", label: "followOnTikTok", hasUrl: true },
];

/** Its dates are on the venue's clock. */
export const PreRegistration = record({
  version: optional(number),
  flagPreRegEnabled: flag,
  flagPreSaleEnabled: flag,
  preRegStartDate: moment,
  preRegEndDate: moment,
  preSalesStartDate: moment,
  preSalesEndDate: moment,
  actions: list(record({ action: text, point: number, socialUrl: text })),
});
type PreRegistration = Infer<typeof PreRegistration>;

const PreRegPrize = record({ id, name: text, image: text });
export type PreRegPrize = Infer<typeof PreRegPrize>;

export const preRegistrationPath = (eventId: string) => `events/${eventId}/pre-registration`;
export const prizesPath = (eventId: string) => `events/${eventId}/pre-registration-prizes`;

export const preRegistrationQuery = (eventId: string) =>
  recordQuery({ path: preRegistrationPath(eventId), of: PreRegistration });
export const prizesQuery = (eventId: string) => listQuery({ path: prizesPath(eventId), of: PreRegPrize });

/**
 * The part that the record and the form have in common, which lets one helper convert the dates in
 * both directions.
 */
type Phases = Omit<PreRegistration, "actions">;

export interface PreRegistrationValues extends Phases {
  /** Each action's points under its name, beside `<name>_active` and `<name>_url`. */
  actions: Record<string, boolean | number | string | null>;
}

/**
 * Copies everything, then replaces the four dates, so the version and the flags pass through
 * untouched. A further date has to be added here, or it would skip the conversion.
 */
const withDates = <Date>(phases: Phases, write: (date: string) => Date) => ({
  ...phases,
  preRegStartDate: write(phases.preRegStartDate),
  preRegEndDate: write(phases.preRegEndDate),
  preSalesStartDate: write(phases.preSalesStartDate),
  preSalesEndDate: write(phases.preSalesEndDate),
});

/**
 * A saved instagram_follow with 7 points gives instagram_follow: 7, instagram_follow_active: true
 * and its address under instagram_follow_url. An action that isn't saved gives null, false and an
 * empty string.
 */
export function renderInitialValues(settings: PreRegistration): PreRegistrationValues {
  const fields = SOCIAL_ACTIONS.flatMap(({ action }) => {
    const saved = settings.actions.find((each) => each.action === action);
    return [
      [action, saved?.point ?? null],
      [`${action}_active`, !!saved],
      [`${action}_url`, saved?.socialUrl ?? ""],
    ];
  });
  // The spread brings along the settings' own list of actions, so the flat fields must come after
  // it to take its place.
  return { ...withDates(settings, toFieldClock), actions: Object.fromEntries(fields) };
}

/**
 * Being in the list is what makes an action active, so one that is switched off loses its points
 * and address with the save. The version goes back along with the dates and flags.
 */
export const toPreRegistrationBody = ({ actions, ...phases }: PreRegistrationValues) => ({
  ...withDates(phases, toApiClock),
  actions: SOCIAL_ACTIONS.filter(({ action }) => actions[`${action}_active`]).map(({ action, hasUrl }) => ({
    action,
    point: actions[action],
    ...(hasUrl && { socialUrl: String(actions[`${action}_url`]).trim() }),
  })),
});

/** The order of the dates; that they are there is their fields' rule. */
export function validateDates(phases: Phases, t: TFunction<"events", "preRegistration">) {
  const { flagPreRegEnabled: hasPreReg, flagPreSaleEnabled: hasPreSale } = phases;
  // Equal times count as wrong too: an end at 2030-05-02T12:00:00 is refused for a start at the
  // same moment. If either date is empty, nothing is reported. The strings share one format, so
  // comparing them as text compares the times.
  const isNotAfter = (later: string, earlier: string) => !!later && !!earlier && later <= earlier;
  // Each message stands under the name of the field that shows it, and false means no problem. A
  // phase that is off isn't checked, and the rule between the two phases applies only when both
  // are on.
  return {
    preRegEndDate:
      hasPreReg && isNotAfter(phases.preRegEndDate, phases.preRegStartDate) && t("preRegEndDateAfterStart"),
    preSalesStartDate:
      hasPreReg && hasPreSale && isNotAfter(phases.preSalesStartDate, phases.preRegEndDate) && t("preSaleAfterPreReg"),
    preSalesEndDate:
      hasPreSale && isNotAfter(phases.preSalesEndDate, phases.preSalesStartDate) && t("preSaleEndDateAfterStart"),
  };
}
