import { useFormik } from "formik";
import { useEffect, useEffectEvent, useMemo, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { fieldErrorsOf, isPassingFailure } from "@/kernel/api/failures";
import { isConflictError } from "@/kernel/api/http-errors";
import { FETCH_EVENT, UPDATE_EVENT } from "@/kernel/events/event-actions";
import { isOwnLostSave, isSame, type UnansweredSave } from "@/kernel/form/form-values";
import { useKeptDraft } from "@/kernel/session/useKeptDraft";
import { notifySuccess } from "@/kernel/store/notices";
import { form_helper_reset, form_helper_set, useSavingMark } from "@/kit/form/edited-fields";
import { useFieldChecks } from "@/kit/form/useFieldChecks";
import { showToast } from "@/kit/popups/toast";
import { hasGuests, isEventPublished, type Event } from "@/kernel/events/event";
import { isDayUnknown, isEventCancelled } from "@/kernel/events/event-time";
import { useIsVlDomain, venueFlagsConfig } from "../form/form-config";
import { withPlace } from "../form/venue/place-lookup";
import { addressText, PLACE } from "../form/venue/venue-values";
import { standingRefusals, type Refusal } from "../form/refused-fields";
import { useScrollToTopmostError } from "../form/useScrollToTopmostError";
import { validateDetails } from "./details-validation";
import { toDetailsSave, toDetailsValues, type DetailsField, type DetailsValues } from "./details-values";
import { useTellOfSeries } from "../series/useTellOfSeries";
import { useTellBuyers, useTellOfAge } from "../useTellBuyers";
import { changedNames, followMove, mergeEdits } from "./edits";
import { BANK_ACCOUNT } from "./payout";
import { hasVenueChanged, isVenueSecret, saveQuestions } from "./save-questions";
import { useChosenBrand } from "./useChosenBrand";
import { useSaveQuestion } from "./useSaveQuestion";

const SAVED_SHOWN_MS = 3000;
export const UNDIVIDED: DetailsField[][] = [BANK_ACCOUNT, PLACE, ["currency"]];

/** The form itself keeps this one in step with the address. */
const isTyped = (name: DetailsField): boolean => name !== "flagRegionHasTax";

interface LostSave extends UnansweredSave<DetailsValues> {
  typed: DetailsValues;
  knowsOtherPlace: boolean;
  goesAgain?: boolean;
}

/**
 * The details form of an event. It follows the event as that changes, keeping the user's edits on top; `overruled` is
 * there while the user should be told of somebody else's save, with those of their values that the user changed too.
 */
export function useDetailsForm(event: Event) {
  const { t } = useTranslation("events");
  const tellBuyers = useTellBuyers(event.id);
  const tellOfAge = useTellOfAge(event.id);
  const tellOfSeries = useTellOfSeries(event.owner.id, event.id);
  const isVlDomain = useIsVlDomain();
  const question = useSaveQuestion(event);
  const [base, setBase] = useState(event);
  const saved = useMemo(() => toDetailsValues(base), [base]);
  const [overruled, setOverruled] = useState<Partial<DetailsValues>>();
  const [justSaved, setJustSaved] = useState<DetailsField[]>([]);
  const asDraft = useRef(!!event.flagDraft);
  const refusal = useRef<Refusal<DetailsValues>>(undefined);
  /** The values of a save whose answer the form has not taken in yet. */
  const sent = useRef<DetailsValues>(undefined);
  const unanswered = useRef<LostSave>(undefined);
  /** The lost save after which the form is saved once more. */
  const [savedAfter, setSavedAfter] = useState<object>();
  const [initialValues] = useState(saved);

  const [uploads] = useState(() => new Set<object>());

  const { addCheck, messagesFor } = useFieldChecks();
  const validate = (values: DetailsValues) => ({
    ...messagesFor(values),
    ...standingRefusals(refusal.current, values),
    ...validateDetails(
      values,
      {
        asDraft: asDraft.current,
        isOnline: event.isOnlineEvent,
        isVlDomain,
        isDayUnknown: isDayUnknown(event),
        saved,
      },
      t,
    ),
  });
  // The library's own check of each change would draw this long form a second time for every key.
  const form = useFormik({ initialValues, validate, validateOnChange: false, onSubmit: save });
  const brand = useChosenBrand(event, form.values.owner);
  const check = useEffectEvent(() => form.setErrors(validate(form.values)));
  useEffect(() => check(), [form.values]);
  const changed = useMemo(() => changedNames(saved, form.values).filter(isTyped), [saved, form.values]);

  const ownLostSave = (now: Event, values: DetailsValues) =>
    isOwnLostSave(unanswered.current, toDetailsValues(now), values, UNDIVIDED) ? unanswered.current : undefined;

  async function save(values: DetailsValues): Promise<void> {
    const shouldChargeTaxes = venueFlagsConfig().showApplyTax && brand?.localTaxesShouldBeEnabled;
    const agreed = new Set<string>();
    // The first tickets may have been sold since the page was opened.
    const current = event.hasSales && !unanswered.current ? event : await FETCH_EVENT(event.id).catch(() => event);
    // The form follows the newer event first, and then saves what was typed since.
    const arrived = !isSame(current, base) && ownLostSave(current, values);
    if (arrived) return void (arrived.goesAgain = true);
    for (const each of saveQuestions(saved, values, current, shouldChargeTaxes)) {
      const answer = await question.ask(each, { before: saved.currency?.currency, after: values.currency?.currency });
      if (answer === "back") return;
      if (answer === "yes") agreed.add(each);
    }
    const options = { asDraft: asDraft.current, isVlDomain, notifyTicketHolders: agreed.has("venueChanged") };
    const flagApplyTax = values.flagApplyTax || agreed.has("localTaxes");
    const isMoved = addressText(values) !== addressText(saved);
    const next = { ...(isMoved ? await withPlace(values) : values), flagApplyTax };
    let isCancelled: boolean;
    try {
      isCancelled = isEventCancelled(await UPDATE_EVENT(event.id, toDetailsSave(next, base, options)));
    } catch (failure) {
      const lost = { known: saved, sent: next, typed: values, knowsOtherPlace: options.notifyTicketHolders };
      if (isPassingFailure(failure)) unanswered.current = lost;
      return takeRefusal(failure, values);
    }
    sent.current = values;
    unanswered.current = undefined;
    setOverruled(undefined);
    setJustSaved(changed);
    notifySuccess(t("details.saved"), 3);
    tellOf(saved, values, current, options.notifyTicketHolders, isCancelled);
  }

  /** Asks to tell whoever doesn't hear of a save by itself. */
  function tellOf(
    before: DetailsValues,
    values: DetailsValues,
    current: Event,
    knowsOtherPlace: boolean,
    isCancelled = isEventCancelled(current),
  ): void {
    const hasOtherEntry =
      changedNames(before, values).some((name) => ["checkInStart", "checkInEnd", "scanRules"].includes(name)) ||
      // Some may hold tickets for a last day that is gone.
      values.endDate.slice(0, 10) < before.endDate.slice(0, 10) ||
      // Nobody was asked about a new venue that is secret, but buyers know the old one.
      (hasVenueChanged(before, values) && !isVenueSecret(before) && isVenueSecret(values));
    if (hasGuests(current) && !isCancelled) {
      // Online, the same hour in another time zone is another moment.
      const hasOtherZone = event.isOnlineEvent && values.timezone !== before.timezone;
      tellBuyers(hasOtherZone ? null : before.startDate, values.startDate, hasOtherEntry, knowsOtherPlace);
      tellOfAge(before.minimumAge, values.minimumAge);
    }
    // Holders of a series' pass may be about to book it.
    if (current.hasSales || isEventPublished(current))
      void tellOfSeries(before.displayName, values.displayName).catch(() => {});
  }

  async function takeRefusal(failure: unknown, values: DetailsValues): Promise<void> {
    if (isConflictError(failure))
      return FETCH_EVENT(event.id).then(
        () => setOverruled({ ...overruled }),
        () => {},
      );
    refusal.current = { values, errors: fieldErrorsOf(failure) ?? {} };
    form.setErrors(refusal.current.errors);
  }

  function mergeIn(from: DetailsValues, mine: DetailsValues, theirs: DetailsValues, isOwnSave = false) {
    const merged = mergeEdits(from, followMove(from, mine, theirs), theirs, UNDIVIDED);
    void form.setValues(merged.values);
    if (!isOwnSave && Object.keys(merged.overruled).length) setOverruled({ ...overruled, ...merged.overruled });
  }

  const followEvent = useEffectEvent(() => {
    const lost = ownLostSave(event, form.values);
    const own = sent.current ?? lost?.typed;
    mergeIn(own ?? saved, form.values, toDetailsValues(event), !!own);
    sent.current = undefined;
    if (lost) {
      unanswered.current = undefined;
      tellOf(lost.known, lost.typed, event, lost.knowsOtherPlace);
    }
    if (lost?.goesAgain) setSavedAfter(lost);
    asDraft.current &&= !!event.flagDraft;
    setBase(event);
  });
  useEffect(() => {
    if (event !== base && !form.isSubmitting) followEvent();
  }, [event, base, form.isSubmitting]);

  const saveAgain = useEffectEvent(() => void form.submitForm());
  useEffect(() => {
    if (savedAfter) saveAgain();
  }, [savedAfter]);

  const draft = { values: form.values, initialValues: saved, dirty: changed.length > 0 };
  useKeptDraft(`event-details:${event.id}`, draft, {
    undivided: UNDIVIDED,
    restore: (kept) => mergeIn(kept.saved, kept.values, saved),
  });

  useSavingMark(form.isSubmitting);
  useEffect(() => {
    form_helper_set(Object.fromEntries(changed.map((name) => [name, name])));
    return form_helper_reset;
  }, [changed]);

  useEffect(() => {
    if (!justSaved.length) return undefined;
    const timer = setTimeout(() => setJustSaved([]), SAVED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [justSaved]);

  useScrollToTopmostError(form);

  return {
    form,
    saved,
    changed,
    justSaved,
    overruled,
    setOverruled,
    addCheck,
    uploads,
    questionDialog: question.dialog,
    submit(isDraft: boolean) {
      if (form.isSubmitting) return;
      if (uploads.size) return showToast(t("common:form.stillUploading"), "warning");
      asDraft.current = isDraft;
      // What was refused once may be taken now.
      refusal.current = undefined;
      void form.submitForm();
    },
    discard() {
      form.resetForm({ values: saved });
      setOverruled(undefined);
    },
  };
}

export type DetailsForm = ReturnType<typeof useDetailsForm>;
