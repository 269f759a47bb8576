import type { TFunction } from "i18next";
import { missingErrors, messagesOf, validateEventForm, type FormErrors } from "../form/validation";
import { clockTime } from "../form/wall-clock";
import type { EventWizardValues } from "./wizard-values";

export const STEPS = ["basics", "essentials", "tickets"] as const;
export type Step = (typeof STEPS)[number];

/** Before the steps come the gallery and a chosen template's questions. */
export type Stage = "gallery" | "template" | Step;

const isStep = (stage: string | null): stage is Step => STEPS.some((step) => step === stage);

export function stepOfField(name: string): Step {
  if (name.startsWith("sales")) return "essentials";
  return name.startsWith("fundlark") ? "tickets" : "basics";
}

/** What stands between the values and a finished event. */
export function validateWizard(values: EventWizardValues, t?: TFunction): FormErrors {
  const say = messagesOf(t);
  const [start, end] = [clockTime(values.startDate), clockTime(values.endDate)];
  const [salesStart, salesEnd] = [clockTime(values.salesStartDate), clockTime(values.salesEndDate)];
  return {
    ...missingErrors(values, ["displayName", "brandId"], say),
    ...validateEventForm(values, t),
    ...(!Object.values(values.eventType).includes(true) && { eventType: say("validation.eventTypeRequired") }),
    ...missingErrors(values, ["venueName", "country", "timezone"], say),
    ...(salesStart > start && { salesStartDate: say("validation.salesStartBeforeEventStart") }),
    ...(salesEnd > end && { salesEndDate: say("validation.salesEndBeforeEventEnd") }),
    ...(salesEnd <= salesStart && { salesEndDate: say("validation.salesEndAfterSalesStart") }),
    ...fundlarkErrors(values, t),
  };
}

/** A draft needs its brand; whatever else it has must not be refused. */
export function validateDraft(values: EventWizardValues, t?: TFunction): FormErrors {
  const { displayName, slug } = validateEventForm(values, t);
  return {
    ...(displayName && { displayName }),
    ...missingErrors(values, ["brandId"], messagesOf(t)),
    ...(slug && { slug }),
    ...fundlarkErrors(values, t),
  };
}

const fundlarkErrors = ({ fundlarkEnabled, fundlarkConfirmed }: EventWizardValues, t?: TFunction): FormErrors =>
  fundlarkEnabled && !fundlarkConfirmed
    ? { fundlarkConfirmed: messagesOf(t)("wizard.validation.fundlarkConfirmationRequired") }
    : {};

export const faultyFields = (errors: object, step: Step): string[] =>
  Object.keys(errors).filter((name) => stepOfField(name) === step);

/** The stage that an address asks for, as far as the values allow it: no step shows before those ahead of it are done. */
export function reachableStage(asked: string | null, hasTemplate: boolean, errors: FormErrors): Stage {
  if (!isStep(asked)) return asked === "template" && hasTemplate ? "template" : "gallery";
  return STEPS.find((step) => step === asked || faultyFields(errors, step).length > 0) ?? asked;
}
