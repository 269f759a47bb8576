import type { TFunction } from "i18next";
import { appStore } from "@/kernel/store/store";
import { displayNameLength } from "@/kernel/events/event";
import { REFUSED_IN_NAMES, SHORT_NAME_LIMIT, SLUG_PATTERN } from "./field-rules";
import { clockTime } from "./wall-clock";

export type FormErrors = Record<string, string>;

/** Gives the text of a message's key; without a translation function, the key itself. */
export const messagesOf =
  (t?: TFunction) =>
  (key: string, count?: number): string =>
    t ? t(key, { ns: "events", count }) : key;

type Say = ReturnType<typeof messagesOf>;

export interface EventBasics {
  flagDraft?: boolean;
  /** The brand, or its id. */
  owner?: unknown;
  displayName?: string;
  shortName?: string;
  slug?: string;
  startDate?: string;
  endDate?: string;
  externalEventSource?: string;
}

export function dateErrors({ startDate, endDate }: Pick<EventBasics, "startDate" | "endDate">, say: Say): FormErrors {
  return {
    ...(!startDate && { startDate: say("common:required") }),
    ...(!endDate && { endDate: say("common:required") }),
    ...(clockTime(endDate) <= clockTime(startDate) && { endDate: say("validation.endDateAfterStartDate") }),
  };
}

/** The rules of an event's names, slug and dates. A draft needs a name, a slug and a brand, and no dates. */
export function validateEventForm(values: EventBasics, t?: TFunction): FormErrors {
  const say = messagesOf(t);
  const { displayName = "", shortName = "", slug = "" } = values;
  const limit = displayNameLength(values);
  const errors: FormErrors = {};
  if (REFUSED_IN_NAMES.test(displayName)) errors.displayName = say("validation.eventNameInvalidSymbols");
  else if (displayName.length > limit) errors.displayName = say("validation.maxCharacters", limit);
  if (!SLUG_PATTERN.test(slug)) errors.slug = say("validation.slugInvalid");
  if (values.flagDraft) return { ...missingErrors(values, ["displayName", "slug", "owner"], say), ...errors };

  if (!appStore.getState().shared.isVlDomain) {
    if (shortName.length > SHORT_NAME_LIMIT)
      errors.shortName = say("validation.shortNameMaxCharacters", SHORT_NAME_LIMIT);
    else if (REFUSED_IN_NAMES.test(shortName)) errors.shortName = say("validation.shortNameInvalidSymbols");
  }
  return { ...errors, ...dateErrors(values, say) };
}

/** "Required" for each of the named values that is empty. */
export function missingErrors<Values>(values: Values, names: (keyof Values & string)[], say: Say): FormErrors {
  const missing = names.filter((name) => !String(values[name] ?? "").trim());
  return Object.fromEntries(missing.map((name) => [name, say("common:required")]));
}
