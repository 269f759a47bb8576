import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useStore } from "react-redux";
import { useHeldTab } from "@/kit/browser/useHeldTab";
import { closeToast, showToast } from "@/kit/popups/toast";
import { changesOf, withEdits } from "../form/form-values";
import { useAppSelector, type RootState } from "../store/store";
import { forgetDraft, holdsUnkeptInput, linkOwnerId, readDraft, unkeptNames, writeDraft } from "./drafts";

/** What is needed of a form; Formik's own object fits. */
interface DraftedForm<Values> {
  values: Values;
  /** The saved values. */
  initialValues: Values;
  /** The values differ from the saved ones. */
  dirty: boolean;
  /** Not needed where `restore` is given. */
  setValues?: (values: Values) => unknown;
}

/** Unsaved input, and the saved values that it was typed over. What isn't kept is as it is now, in both. */
export type Draft<Values> = Record<"saved" | "values", Values> & Pick<DraftOptions<Values>, "entry">;

interface StoredDraft<Values> extends Draft<Partial<Values>> {
  /** The user had also changed what isn't kept. */
  isPartial: boolean;
}

function toStoredDraft<Values extends object>({ saved, values }: Draft<Values>, undivided: PropertyKey[][]) {
  const unkept = unkeptNames(undivided, saved, values);
  const keptOf = (all: Values) =>
    Object.fromEntries(Object.entries(all).filter(([name]) => !unkept.includes(name))) as Partial<Values>;
  const isPartial = holdsUnkeptInput(saved, values) || unkept.some((name) => name in changesOf(saved, values));
  return { saved: keptOf(saved), values: keptOf(values), isPartial } satisfies StoredDraft<Values>;
}

interface DraftOptions<Values> {
  /** The input also waits for a user who looks elsewhere. */
  staysBehind?: boolean;
  /** Tells this entry from the next one of the same form. */
  entry?: string;
  /** Lists of values that are one choice. None is kept where one of them is a secret. */
  undivided?: PropertyKey[][];
  /** Told how to keep the input after all, for a user who has left while it was being saved. */
  onLeft?: (keepIt: () => void) => void;
  /** Brings the input back. Otherwise the user's edits go onto the saved values of now. */
  restore?: (draft: Draft<Values>) => unknown;
}

/** Who last opened each form: what was typed before they came back is out of date. */
const openings = new Map<string, object>();

/**
 * Lets a form's unsaved input outlive a reload, or an expired session and signing in again:
 * `useKeptDraft(`brand:${id}`, formik)`. Call it once the form holds its saved values. The draft goes when the form is
 * no longer dirty, when the user leaves it, and on signing out. On a page that a link opened it belongs to the link.
 * Files and secrets, such as passwords, aren't kept; the user is told to enter them again.
 */
export function useKeptDraft<Values extends object>(
  name: string,
  form: DraftedForm<Values>,
  options: DraftOptions<Values> = {},
): void {
  const { t } = useTranslation();
  const store = useStore<RootState>();
  const [linkId] = useState(linkOwnerId);
  const ownerId = useAppSelector((state) => linkId ?? state.auth.realUser?.id);
  const { values, initialValues, dirty } = form;
  const {
    staysBehind = false,
    entry,
    undivided = [],
    onLeft,
    restore = (draft) => form.setValues?.(withEdits(initialValues, draft.saved, draft.values)),
  } = options;

  const notice = `unkept-input:${name}`;
  const bringBack = useEffectEvent((draft: Partial<StoredDraft<Values>>) => {
    const [before, typed] = [draft.saved, draft.values].map((copy) => ({ ...initialValues, ...copy }));
    restore({ saved: before!, values: typed!, entry: draft.entry });
    if (draft.isPartial) showToast(t("form.enterAgain"), "warning", { id: notice, autoClose: false });
  });
  const leave = useEffectEvent((keepIt: () => unknown) => onLeft?.(keepIt));
  useEffect(() => {
    if (!ownerId) return undefined;
    const draft = readDraft<StoredDraft<Values>>(ownerId, name);
    if (draft) bringBack(draft);
    const opening = {};
    openings.set(name, opening);
    return () => {
      closeToast(notice);
      const hasLeftByChoice = ownerId === (linkId ?? store.getState().auth.realUser?.id);
      if (!hasLeftByChoice || staysBehind) return;
      const left = readDraft(ownerId, name);
      forgetDraft(ownerId, name);
      if (left) leave(() => openings.get(name) === opening && writeDraft(ownerId, name, left));
    };
  }, [ownerId, linkId, name, notice, staysBehind, store]);

  const keep = useEffectEvent((owner: string) =>
    writeDraft(owner, name, { ...toStoredDraft({ saved: initialValues, values }, undivided), entry }),
  );
  useEffect(() => {
    if (!ownerId) return;
    if (dirty) keep(ownerId);
    else forgetDraft(ownerId, name);
  }, [ownerId, name, initialValues, values, dirty]);

  // Once the form is saved, all is there again.
  useEffect(() => (dirty ? () => closeToast(notice) : undefined), [dirty, notice]);

  // The draft would go with its tab.
  useHeldTab(!!ownerId && dirty);
}
