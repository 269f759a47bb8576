import { getIn, useFormik } from "formik";
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type MouseEvent } from "react";
import { flushSync } from "react-dom";
import { reveal } from "@/kit/browser/reveal";
import { focusField } from "@/kit/form/first-error";
import { useAskOnReload } from "@/kit/form/useAskOnReload";
import { useFieldChecks } from "@/kit/form/useFieldChecks";
import { handleOf, type FormExtras, type FormHandle, type Messages } from "@/kit/form/useForm";
import { conflictCopyOf, failureMessage, fieldErrorsOf, isAbortError } from "../api/failures";
import { isPassingFailure, isVersionConflict } from "../api/failures";
import { ownChangeUnderWay } from "../cache/freshness";
import { holdsUnkeptInput } from "../session/drafts";
import type { Draft } from "../session/useKeptDraft";
import {
  changesOf,
  flatMessages,
  isOwnLostSave,
  isSame,
  isSameOnceSaved,
  layOver,
  newerValuesOf,
  underFieldNames,
  withEdits,
  withLost,
  withoutContested,
  type UnansweredSave,
  type Undivided,
} from "./form-values";
import { whileSubmitted } from "./submitted-form";
import { claimFailure, showsFailure } from "./untold-failures";

export interface Submission<Values> {
  /** The values that the user has changed. */
  changes: Partial<Values>;
  /** The values before them. Where the server takes the whole record, read it again and `layOver` it what changed. */
  saved: Values;
  /** The names of the fields that were drawn. */
  fields: string[];
  /** What was given to `form.submit(intent)`. */
  intent?: string;
  /** Says that this submit saved nothing, as a test message doesn't: the input stays, and a dialog stays open. */
  keepEditing: () => void;
  form: FormHandle<Values>;
}

/** Lists that were just read again, after the user's own change, needn't be asked once more. */
export interface Look {
  isJustRead?: boolean;
}

export interface FormOptions<Values> {
  /** The saved values, with the record's `version` where it has one. The form follows them while nothing is changed. */
  initialValues: Values;
  /**
   * Messages by field name, nested or dotted; gaps are fine. They go before the fields' own. During a submit it is told
   * the `intent`, as a draft may have gaps.
   */
  validate?: (values: Values, intent?: string) => object | undefined;
  /** What it throws is shown: beside the refused fields, or else in words. */
  onSubmit: (values: Values, submission: Submission<Values>) => unknown;
  /** Turns the server's copy that comes with a conflict into values. Without it, newer `initialValues` serve. */
  valuesOf?: (copy: unknown) => Values;
  /**
   * Lists of values that are one choice, such as a time and its unit: the user's never mix with somebody else's. They may
   * be those of rows. Some are known by their names, such as "startsOn" and "endsOn" (one-choice.ts).
   */
  undivided?: Undivided<Values>;
  /**
   * The saved values as they are at this moment, for a record without a version: what somebody else has changed too, or
   * what `validate` refuses of both changes together, is asked about before it is sent. They are read anew, as by
   * `async () => valuesOf(await queryClient.fetchQuery({ ...query, staleTime: 0 }))`, or out of the record's list by
   * `asListed(listQuery, record, valuesOf)`. What is left out isn't compared. Values with a `version`, which some records
   * get only once saved, bring the newer one along. False where nobody else changes the record. A screen test fails where
   * a record without a version is changed without this.
   */
  now?: false | ((look?: Look) => Promise<(Partial<Values> & Pick<Values, keyof Values & "version">) | undefined>);
  /** Said of a failure that brings no words of its own. */
  failureText?: string;
  /** Goes back to `initialValues` after a submit, as a form that adds things or takes a password does. */
  clearsOnSubmit?: boolean;
  /**
   * Input outlives a reload and an expired sign-in by itself, without files and fields named like secrets. A name tells
   * look-alike forms of one page apart; false keeps nothing.
   */
  draftName?: string | false;
  /**
   * Names the saved record whose input it is, where the values hold no `id` or the address changes under the open form.
   * The input is then found again after somebody else's save. A screen test fails where a saved record has neither.
   */
  draftPlace?: string | null;
}

/** Why the last submit failed. */
interface Failed<Values> {
  sent: Values;
  refusals: Messages;
  words?: string;
  conflict?: { copy?: Values };
  /** The saved values at the time. */
  known: Values;
  intent?: string;
  mayBeSaved: boolean;
}

const TRIED_AGAIN = "[autocomplete=current-password], [autocomplete=one-time-code]";

const fieldsIn = (form: HTMLElement | null) => [...(form?.querySelectorAll<HTMLElement>("[data-field-name]") ?? [])];
const nameOf = (field: HTMLElement) => field.dataset.fieldName ?? "";

function goTo(field: HTMLElement): void {
  reveal(field);
  // A fold that has just been opened takes no focus until it is drawn.
  const focus = () => {
    focusField(field);
    field.scrollIntoView({ block: "center" });
    // Of a list of choices that is taller than the screen, the message is seen.
    field.querySelector("[id$='-error']")?.scrollIntoView({ block: "nearest" });
  };
  if (field.closest("[inert], [hidden]")) setTimeout(focus, 200);
  else focus();
}

const versionOf = (values?: { version?: unknown }) => Number(values?.version);
const newEntry = () => String(Date.now());

const DOUBLE_CLICK_MS = 500;
/** When a form last went through: it may stay open, or go on to its next step or to a question. */
let wentOnAt = -Infinity;

/** For a submit button: a double click on "Next" would also press the "Send" that stands there a moment later. */
export function dropSecondClick(click: MouseEvent): void {
  if (click.detail > 1 && performance.now() - wentOnAt < DOUBLE_CLICK_MS) click.preventDefault();
}

/** All that `Form` and `FormDialog` do, apart from how they look. */
export function useFormState<Values extends object>(options: FormOptions<Values>, onSaved?: () => void) {
  const {
    initialValues,
    validate,
    onSubmit,
    valuesOf,
    undivided,
    now,
    failureText,
    clearsOnSubmit,
    draftName,
    draftPlace,
  } = options;
  const element = useRef<HTMLFormElement>(null);
  const keepInput = useRef<() => void>(undefined);
  const { addCheck, messagesFor, drawnFields } = useFieldChecks();
  const run = useRef<{ intent?: string }>(undefined);
  const [first] = useState(initialValues);
  const [entry, setEntry] = useState(newEntry);
  /**
   * Input that may have been saved. It isn't checked again: by now the list may hold it, and its name would be taken.
   * Whoever then goes back to what was `known` changes it, too.
   */
  const unsettled = useRef<UnansweredSave<Values>>(undefined);
  const [failed, setFailed] = useState<Failed<Values>>();
  const [justSaved, setJustSaved] = useState<Values>();

  const formik = useFormik<Values>({
    initialValues: first,
    validateOnBlur: false,
    validate: (values) =>
      isSame(values, unsettled.current?.sent)
        ? {}
        : { ...messagesFor(values), ...flatMessages(validate?.(values, run.current?.intent)) },
    async onSubmit(sent): Promise<void> {
      try {
        let isDone = true;
        const keepEditing = () => void (isDone = false);
        const theirs = { ...formik.initialValues, ...(now && (await now())) };
        const check = (merged: Values) => (isSame(merged, sent) ? {} : validate?.(merged, run.current?.intent));
        layOver(theirs, formik.initialValues, sent, check, undivided);
        const { known, sent: unanswered } = unsettled.current ?? {};
        const mayBeSaved = isSame(known, formik.initialValues);
        const saved = mayBeSaved ? withLost(formik.initialValues, unanswered!, sent) : formik.initialValues;
        const submission = {
          changes: changesOf(saved, sent),
          saved,
          fields: drawnFields(),
          intent: run.current?.intent,
          keepEditing,
          form: handleOf(formik, null),
        };
        const id = "id" in sent && sent.id;
        const isNew = !draftPlace && (!id || id === "new");
        const care = {
          element: element.current,
          looksFirst: now !== undefined,
          findsInput: draftName === false || !!draftPlace || !!id,
          entry: isNew && !holdsUnkeptInput(saved, sent) ? entry : undefined,
        };
        await whileSubmitted(care, () => onSubmit(sent, submission));
        unsettled.current = undefined;
        setEntry(newEntry());
        if (isDone) setJustSaved(sent);
        wentOnAt = performance.now();
      } catch (failure) {
        if (isPassingFailure(failure)) unsettled.current = { sent, known: formik.initialValues };
        // Once the form is gone, a write's own toast tells of the failure, and the input waits for whoever comes back.
        if (!element.current) return keepInput.current?.();
        if (isAbortError(failure)) return;
        setFailed(describe(failure, sent));
        const intent = run.current?.intent;
        showsFailure(failure, (isAsked) => {
          if (element.current && (isAsked || isSame(sent, latestValues.current))) submit(intent);
          return !!element.current;
        });
        // A list that showed the change at once takes it back only now. The form would take the change for saved.
        await new Promise((drawn) => setTimeout(drawn));
      }
    },
  });
  const { values, initialValues: saved, dirty, isSubmitting, submitCount } = formik;
  const latestValues = useRef(values);
  useLayoutEffect(() => void (latestValues.current = values), [values]);

  function describe(failure: unknown, sent: Values): Failed<Values> {
    const words = claimFailure(failure) ?? failureMessage(failure, failureText);
    const mayBeSaved = isPassingFailure(failure);
    const attempt = { sent, known: initialValues, intent: run.current?.intent, mayBeSaved };
    if (isVersionConflict(failure)) return { ...attempt, refusals: {}, words, conflict: { copy: readCopy(failure) } };
    const names = fieldsIn(element.current).map(nameOf);
    const refusals = underFieldNames(fieldErrorsOf(failure) ?? {}, names);
    return { ...attempt, refusals, words: Object.keys(refusals).length ? undefined : words };
  }

  function readCopy(failure: unknown): Values | undefined {
    const own = newerValuesOf<Values>(failure);
    if (own) return own;
    const copy = conflictCopyOf(failure);
    try {
      return copy ? valuesOf?.(copy) : undefined;
    } catch {
      return undefined;
    }
  }

  /** Takes other values as the saved ones, with what was edited since `before` on top. */
  function rebase(next: Values, before = values, edited = values, stillFailed?: Failed<Values>) {
    formik.resetForm({ values: next, submitCount: stillFailed && submitCount });
    if (Object.keys(changesOf(before, edited)).length)
      void formik.setValues(withEdits(next, before, edited, undivided));
    setFailed(stillFailed);
  }

  const followed = useRef(initialValues);
  const awaitsOwnSave = useRef(false);
  const [unseen, setUnseen] = useState<string>();
  const [newer, setNewer] = useState<Values>();
  // Somebody may have saved once more since the refusal.
  const copy = failed?.conflict?.copy;
  const theirs = failed?.conflict && (copy && !(versionOf(newer) > versionOf(copy)) ? copy : newer);

  const follow = useEffectEvent(() => {
    const isNews = !isSame(initialValues, followed.current);
    const current = theirs ?? (isNews ? initialValues : undefined);
    // After a lost answer, the user's own save comes back as news, or as a conflict.
    const isLater = failed && isSame(failed.sent, values) && (theirs || !isSame(failed.known, initialValues));
    const holdsEditsOf = (before: Values) =>
      !!current && isSameOnceSaved(withEdits(current, before, values, undivided), current);
    // An old value that the user has gone back to since is no edit of the `saved` values, only of what was sent.
    // Unlike `isOwnLostSave`, it doesn't matter who has saved it: a colleague may have typed the same.
    const isSavedNow = dirty && isLater && holdsEditsOf(saved) && holdsEditsOf(unsettled.current?.sent ?? values);
    // What else was wanted, such as sending it, may not have been done.
    const wantsMore = !!failed?.intent;
    const wasSavedAfterAll = isSavedNow && !wantsMore;
    if (justSaved || wasSavedAfterAll) {
      const next = clearsOnSubmit ? initialValues : (current ?? justSaved!);
      rebase(next, justSaved);
      awaitsOwnSave.current = !current;
      setJustSaved(undefined);
      onSaved?.();
    } else if (current && isOwnLostSave(unsettled.current, current, values, undivided)) {
      rebase(current, unsettled.current?.sent, values, wantsMore && !failed.conflict ? failed : undefined);
      unsettled.current = undefined;
      if (failed?.conflict) setTimeout(submit, 0, failed.intent);
    } else if (isNews && (!dirty || awaitsOwnSave.current)) {
      // The news may be the very reason of a refusal, which the user has yet to read.
      rebase(initialValues, saved, values, failed && { ...failed, known: initialValues, conflict: undefined });
      awaitsOwnSave.current = false;
    } else {
      // Edits stay based on the version that the user saw, so that the server can tell a conflict.
      return setNewer(isNews ? initialValues : undefined);
    }
    followed.current = initialValues;
    setNewer(undefined);
  });
  const latest = JSON.stringify(initialValues);
  // A plain effect could run after the next click, and would then put back the values from before it.
  useLayoutEffect(() => {
    if (!isSubmitting) follow();
  }, [latest, isSubmitting, dirty, justSaved, failed]);

  const refusals = Object.fromEntries(
    Object.entries((submitCount && failed?.refusals) || {}).filter(([name]) =>
      isSame(getIn(values, name), getIn(failed?.sent, name)),
    ),
  );

  const showWhatToMend = useEffectEvent(() => {
    const messages = { ...refusals, ...flatMessages(formik.errors) };
    const fields = fieldsIn(element.current);
    const refused = fields.filter((field) => nameOf(field) in messages);
    setUnseen(Object.entries(messages).find(([name]) => !fields.some((field) => nameOf(field) === name))?.[1]);
    // Every fold with something to mend opens; among tabs, the first one's comes to the front.
    for (const field of refused.toReversed()) reveal(field);
    if (refused[0]) return goTo(refused[0]);
    // The submit button was disabled while it ran, which leaves the keyboard nowhere.
    const button = [...(element.current?.elements ?? [])].find((each) => each.matches("[type=submit]"));
    const next = element.current?.querySelector(TRIED_AGAIN) ?? button;
    if (failed && next instanceof HTMLElement) next.focus();
  });
  useEffect(() => {
    if (submitCount && !isSubmitting) showWhatToMend();
  }, [submitCount, isSubmitting]);

  const [isCatchingUp, setCatchingUp] = useState(false);
  /** On a slow line, a form that stays open may not have the version of its last save yet. */
  async function catchUp(underWay: Promise<unknown>) {
    setCatchingUp(true);
    await underWay;
    flushSync(() => setCatchingUp(false));
  }
  // It may still read, with nothing sent yet. Signing in never asks.
  useAskOnReload((now !== false || draftName !== false) && (isSubmitting || isCatchingUp));

  function submit(intent?: string) {
    if (run.current) return;
    // It belongs to an earlier draft, and would bring back an internal note as the reply that it was at first.
    keepInput.current = undefined;
    run.current = { intent };
    setFailed(undefined);
    setUnseen(undefined);
    const underWay = awaitsOwnSave.current && !clearsOnSubmit ? ownChangeUnderWay() : undefined;
    const sending = underWay ? catchUp(underWay).then(() => formik.submitForm()) : formik.submitForm();
    void sending.finally(() => (run.current = undefined));
  }

  /** Whoever takes the other's version gives up what both have changed, and nothing that was typed elsewhere. */
  function settleConflict(next: Values, keepsMine: boolean) {
    followed.current = initialValues;
    flushSync(() => rebase(next, saved, keepsMine ? values : withoutContested(next, saved, values, undivided)));
    if (keepsMine) submit();
  }

  /** Input that outlived a reload comes back over the values that it was typed over, so that newer ones are news. */
  function restore({ saved: before, values: typed, entry: begun }: Draft<Values>) {
    // A form whose `draftName` changes may hold what has been typed since.
    if (dirty || isSameOnceSaved(withEdits(initialValues, before, typed, undivided), initialValues)) return;
    if (begun) setEntry(begun);
    followed.current = before;
    formik.resetForm({ values: before });
    void formik.setValues(typed);
    // In a folded card nobody would see that it isn't saved.
    if (element.current) reveal(element.current);
  }

  /** For a dialog that hasn't been drawn yet. */
  const takeSaved = (theirs: Partial<Values>) => void (dirty || rebase({ ...saved, ...theirs }));

  const [uploads, setUploads] = useState(0);
  const [holdUpload] = useState(() => () => {
    setUploads((running) => running + 1);
    return () => setUploads((running) => running - 1);
  });
  const isInDoubt = submitCount > 0 && !!failed?.mayBeSaved && !isSame(failed.sent, values);
  const extras: FormExtras = { addCheck, refusals, submit, holdUpload, isUploading: uploads > 0, isInDoubt };
  return {
    element,
    formik,
    extras,
    entry,
    restore,
    onLeft: (keepIt: () => void) => void (keepInput.current = keepIt),
    takeSaved,
    // oxlint-disable-next-line react/refs -- `submit` is only handed on
    handle: handleOf({ ...formik, isSubmitting: isSubmitting || isCatchingUp }, extras),
    /** Why the last submit failed, where no field says so. */
    failure: submitCount ? (failed?.words ?? unseen) : undefined,
    conflict: theirs && {
      loadTheirs: () => settleConflict(theirs, false),
      keepMine: () => settleConflict(theirs, true),
    },
  };
}

export type FormState<Values extends object> = ReturnType<typeof useFormState<Values>>;
