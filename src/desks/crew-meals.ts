/*
 * Describes the meal times of an event and what teams are charged for them, and offers the writes
 * that change both. The records at the top check what the server answers and also give the types,
 * so a field is declared once for both. Reads go through the two collections and the queries for
 * suggestions and chargeable teams; writes go through one hook, whose entries name the path to
 * refresh. Changes to a saved row carry the version it was read with, so callers have to pass the
 * row as they loaded it.
 */
import { apiClient } from "@/kernel/api/api-client";
import { textOr } from "@/kernel/api/fallback-fields";
import {
  dictionary,
  id,
  list,
  number,
  optional,
  pageList,
  readAnswer,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { collection, toServerBody } from "@/workspace/collection";
import { useCrewMealsLabels } from "./useCrewMealsLabels";

/**
 * Spread into both the saved meal time and the suggestion, and its keys make up MealTimeInput. A
 * field added here therefore becomes part of all three, but addSuggested lists its fields by hand
 * and needs it too.
 */
const time = {
  /** "2026-06-15" and "12:30", on the event's own clock. */
  eventDay: text,
  name: text,
  startsTime: text,
  endsTime: text,
};
/**
 * Shared by a saved meal time and a meal in the kitchen's count, so both read the same figures in
 * the same form.
 */
const counts = {
  /** Who is on a shift then. */
  people: number,
  /** By the word for a food need: how many have it. */
  needs: dictionary(number),
  /** What those who count as "other" have written. */
  otherNeeds: list(text),
  /** Those who haven't said what they eat. */
  waiting: number,
};

const MealTime = record({ id, ...time, ...counts, version: number });
export type MealTime = Infer<typeof MealTime>;
/**
 * Without id, version and counts, so a suggestion fits this type as well as a saved meal time
 * does.
 */
type MealTimeInput = Pick<MealTime, keyof typeof time>;

/** When the kitchen serves. */
export const mealTimes = collection({
  path: "meal-times",
  kind: "meal_time",
  follows: ["shift"],
  isAlwaysLive: true,
  of: MealTime,
  label: "eventManagement:records.mealTime",
  errors: "eventCrewMeals",
  nameOf: ({ name }) => name,
});

const MealTimeSuggestion = record({ ...time, people: number });
export type MealTimeSuggestion = Infer<typeof MealTimeSuggestion>;

/** Tells one suggestion from another. */
export const keyOfSuggestion = ({ eventDay, name, startsTime }: MealTimeInput): string =>
  [eventDay, startsTime, name].join(" ");

/**
 * The base for reading suggestions and for writing meal times. The writes also give it as the path
 * to refresh, so it has to be built in one place.
 */
const timesPath = (eventId: string) => `event/${eventId}/meal-times`;
/**
 * The suggestions follow shifts, as the meal times do, because the people they count are those on
 * shift.
 */
export const suggestionsQuery = (eventId: string) => ({
  ...listQuery({ path: `${timesPath(eventId)}/suggestions`, of: MealTimeSuggestion }),
  meta: { follows: ["shift"] },
});

/**
 * The meals here have no id or version, so they can't be passed to the writes below, which need
 * both to change a row.
 */
export const KitchenCount = record({
  days: list(text),
  day: optional(text),
  meals: pageList(record({ name: text, startsTime: text, endsTime: text, ...counts })),
});
export type KitchenCount = Infer<typeof KitchenCount>;

const MealCharge = record({
  id,
  teamName: text,
  meals: number,
  priceCents: number,
  totalCents: number,
  currency: text,
  /** "raised", "failed" or "sent". */
  status: textOr("raised"),
  createdAt: text,
  version: number,
});
export type MealCharge = Infer<typeof MealCharge>;

/** What teams pay for their people's meals. Charges are changed by `useCrewMealsActions` only. */
export const mealCharges = collection({
  path: "meal-charges",
  kind: "meal_charge",
  isAlwaysLive: true,
  of: MealCharge,
  label: "eventManagement:records.mealCharge",
  errors: "eventCrewMeals",
  nameOf: ({ teamName }) => teamName,
});

/**
 * Serves the chargeable teams, the charge writes and their refresh alike.
 */
const chargesPath = (eventId: string) => `event/${eventId}/meal-charges`;

/** The teams with meals that nobody has charged yet. */
export const chargeableTeamsQuery = (eventId: string) => ({
  ...listQuery({ path: `${chargesPath(eventId)}/teams`, of: record({ id, name: text, meals: number }) }),
  staleTime: 0,
});

/**
 * Each entry starts from onTimes or onCharges, which hold the path to refresh and the failure
 * text, and adds its own request and what to say afterwards. Adding sends no version, as there is
 * no row yet; changing, removing, retrying and sending do.
 */
export function useCrewMealsActions(eventId: string) {
  const { t, errorText } = useCrewMealsLabels();
  const [times, charges] = [timesPath(eventId), chargesPath(eventId)];
  const onTimes = { refreshes: { path: times }, failure: errorText };
  const onCharges = { refreshes: { path: charges }, failure: errorText };
  // Renames the field for the server: a row with version 3 gives { expected_version: 3 }.
  const versionOf = ({ version }: { version: number }) => ({ expected_version: version });
  // A request can succeed and still answer that the charge failed, so the toast depends on the
  // status and not on the request alone. Any status other than "failed" is told as raised.
  const tellRaised = ({ status }: { status: string }) =>
    status === "failed"
      ? showToast(t("charges.toasts.failed"), "warning")
      : showToast(t("charges.toasts.raised"), "success");
  // Only the status is read from the answer, since that is all tellRaised needs; the charges
  // themselves come from the refresh.
  const Charged = record({ status: text });

  return {
    addTime: useWrite({
      ...onTimes,
      write: (input: MealTimeInput, attempt) =>
        apiClient.post(times, toServerBody(input), { ...attempt, keyInBody: true }),
      success: t("toasts.added", { count: 1 }),
    }),
    addSuggested: useWrite({
      ...onTimes,
      write: async (suggested: MealTimeInput[], attempt) => {
        // Picks the four fields one by one because a suggestion also fits the input type and
        // brings its people count along, which would otherwise be sent too.
        const sent = suggested.map(({ eventDay, name, startsTime, endsTime }) =>
          toServerBody({ eventDay, name, startsTime, endsTime }),
        );
        return readAnswer(
          record({ times: list(record({ id })) }),
          await apiClient.post(`${times}/many`, { times: sent }, { ...attempt, keyInBody: true }),
        );
      },
      // Counts what the server says it added, not what was sent: five suggestions answered with
      // three ids are told as three.
      success: (added) => t("toasts.added", { count: added.times.length }),
    }),
    updateTime: useWrite({
      ...onTimes,
      // The version comes after the input's fields, so none of them can replace it.
      write: ({ time: row, input }: { time: MealTime; input: MealTimeInput }, attempt) =>
        apiClient.patch(`${times}/${row.id}`, { ...toServerBody(input), ...versionOf(row) }, attempt),
      success: t("toasts.saved"),
    }),
    removeTime: useWrite({
      ...onTimes,
      // The version travels in the query here, while the other writes put it in the body.
      write: (row: MealTime, attempt) => apiClient.delete(`${times}/${row.id}`, { ...attempt, params: versionOf(row) }),
      success: t("toasts.removed"),
      confirm: ({ name }) => ({
        title: t("list.removeTitle"),
        message: t("list.removeBody", { name }),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
    }),
    raiseCharge: useWrite({
      ...onCharges,
      // There is no fixed success text, because only the answer tells which toast fits.
      write: async (input: { organisationId: string; priceCents: number }, attempt) =>
        readAnswer(Charged, await apiClient.post(charges, toServerBody(input), attempt)),
      onSuccess: tellRaised,
    }),
    retryCharge: useWrite({
      ...onCharges,
      // The charge is named in the path and only its version is sent; price and team stay those of
      // the charge. The answer is told just as for a new charge.
      write: async (charge: MealCharge, attempt) =>
        readAnswer(Charged, await apiClient.post(`${charges}/${charge.id}/retry`, versionOf(charge), attempt)),
      onSuccess: tellRaised,
    }),
    sendCharge: useWrite({
      ...onCharges,
      isLetter: true,
      write: (charge: MealCharge, attempt) =>
        apiClient.post(`${charges}/${charge.id}/send`, versionOf(charge), attempt),
      success: t("charges.toasts.sent"),
    }),
  };
}
