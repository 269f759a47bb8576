/*
 * Shows one text of a website beside its translation and switches between decision buttons and a
 * form for rewriting. The parent owns the editing state and the write: the buttons and the form
 * both end in `onReview`, the buttons with a `status`, the form with a `translation`, and both
 * with the version that the user has seen. A save that meets a newer version leaves the form open
 * with the conflict, until the user's words are stored or the other text is taken over.
 */
import { useCallback, useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { conflictCopyOf, isVersionConflict } from "@/kernel/api/failures";
import { optional, parse } from "@/kernel/api/record";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { TextAreaField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { SafeHtml } from "@/kit/html/SafeHtml";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { showToast } from "@/kit/popups/toast";
import { sentences } from "@/kit/values/sentences";
import { SiteTextField } from "../fields/SiteTextField";
import { SiteText, type TextReview } from "./site-languages";

/**
 * A status that isn't listed, such as "pending", gives undefined, so its badge gets no variant
 * from here.
 */
const VARIANTS: Partial<Record<string, BadgeVariant>> = {
  needs_review: "pending",
  accepted: "success",
  edited: "success",
  failed: "danger",
};
/** The notice that offers to undo "Translate again". */
export const undoOf = ({ id }: SiteText) => `translation-undo-${id}`;
/**
 * A letter has to follow "<" or "</" directly, so "<b>Hi</b>" counts as HTML while "2 < 3" stays
 * plain text.
 */
const isHtml = (text: string) => /<\/?[a-z][^>]*>/i.test(text);

interface TranslatedTextProps {
  brandId: string;
  siteId: string;
  text: SiteText;
  locale: string;
  /** It no longer fits the chosen filter. */
  hasLeftList: boolean;
  isEditing: boolean;
  onEditing: (isEditing: boolean) => void;
  onUnsaved: (textId: string, isUnsaved: boolean) => void;
  onReview: (review: TextReview, version: number | null) => Promise<unknown>;
}

/** A text of the website beside its translation, which can be accepted, rewritten, or asked for again. */
export function TranslatedText(props: TranslatedTextProps) {
  const { text, locale, hasLeftList, isEditing, onEditing, onReview } = props;
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  const { t: common } = useTranslation();
  const { place, status, source, translation, isStale, isLive, lockVersion } = text;
  // These texts carry the team's own decision: they can be accepted again only when stale, and
  // replacing one brings up the undo notice.
  const isDone = status === "accepted" || status === "edited";
  const [running, setRunning] = useState<"accepted" | "pending">();
  // `running` disables the row's buttons until the write has settled, and it is cleared after a
  // failure too, because the catch lets the function go on.
  async function decide(next: "accepted" | "pending") {
    setRunning(next);
    try {
      await onReview({ status: next }, lockVersion);
      // Reached only after a successful write. `isDone` and `translation` belong to the render in
      // which the button was pressed, so they still describe the replaced text even if the list
      // has been refreshed by now.
      if (next === "pending" && isDone) offerOwn();
    } catch {
      // The user hears of it from the write itself.
    }
    setRunning(undefined);
  }
  /** Orin's next text takes the place of the one that the team has written or accepted. */
  function offerOwn() {
    // Sends the old wording back as an edit. With null no expected version goes into the request,
    // since the one in `text` dates from before "Translate again". The empty catch keeps a failed
    // write from ending as an unhandled rejection.
    const onClick = () => void onReview({ translation }, null).catch(() => {});
    // The id is the same for each offer on this text, so other code can address the notice through
    // `undoOf`. It doesn't close by itself, as the old wording is kept nowhere else here.
    showToast(t("toasts.started"), "success", {
      id: undoOf(text),
      autoClose: false,
      action: { label: common("richText.undo"), onClick },
    });
  }
  const button = (next: "accepted" | "pending", label: string) => (
    <Button
      variant="tertiary"
      size="xs"
      data-confirms
      disabled={!!running}
      isLoading={running === next}
      onClick={() => void decide(next)}
    >
      {label}
    </Button>
  );
  // "Accept" needs a translation that is either undecided or stale: an "edited" text whose
  // original has changed can be accepted again as it stands. "Translate again" is left out while
  // the status is "pending". The note about the filter appears only during editing.
  return (
    <li className="tw:flex tw:flex-col tw:gap-2.5 tw:py-4 tw:first:pt-0">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
        {t([`places.${place}`, "places.other"])}
        <Badge size="small" variant={VARIANTS[status]} text={t([`status.${status}`, "status.other"])} />
        {isStale && <Badge size="small" variant="pending" text={t("stale")} />}
        {isLive && <Badge size="small" variant="success" text={t("textLive")} />}
      </div>
      <Wording label={t("original")} text={source} />
      {isEditing ? (
        <TranslationForm {...props} />
      ) : (
        <>
          <Wording label={t("translation")} text={translation} lang={locale} none={t("noDraft")} />
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {translation && (!isDone || isStale) && button("accepted", t("accept"))}
            <Button variant="tertiary" size="xs" disabled={!!running} onClick={() => onEditing(true)}>
              {t("edit")}
            </Button>
            {status !== "pending" && button("pending", t("retranslate"))}
          </div>
        </>
      )}
      {isEditing && hasLeftList && <p className="tw:text-sm tw:text-ink-soft">{t("leftTheList")}</p>}
    </li>
  );
}

interface WordingProps {
  label: string;
  text: string;
  lang?: string;
  none?: string;
}

/**
 * `lang` is set only when there is a text, because the `none` wording that stands in for an empty
 * one is in the language of the dashboard.
 */
const Wording = ({ label, text, lang, none }: WordingProps) => (
  <div>
    <span className="tw:text-xs tw:text-ink-soft">{label}</span>
    <div lang={text ? lang : undefined} className="tw:text-sm tw:whitespace-pre-line tw:wrap-anywhere">
      {isHtml(text) ? <SafeHtml html={text} /> : text || <span className="tw:text-ink-soft">{none}</span>}
    </div>
  </div>
);

/**
 * Keeps the words and their version together in the form's values. The form uses it for the
 * opening values and for a conflict copy alike, so that neither is ever paired with the version of
 * the other.
 */
const toValues = ({ id, translation, lockVersion }: SiteText) => ({ id, translation, version: lockVersion });

function TranslationForm({ brandId, siteId, text, onEditing, onUnsaved, onReview }: TranslatedTextProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  const { t: common } = useTranslation();
  // Empty until a save meets a conflict. Once filled, it completes the conflict message and also
  // mounts `CloseOnceSettled`.
  const [theirs, setTheirs] = useState("");
  const { id } = text;
  // Keeps its identity while the text and `onUnsaved` stay the same, so `TellUnsaved` isn't handed
  // a new function on each render.
  const tell = useCallback((isUnsaved: boolean) => onUnsaved(id, isUnsaved), [onUnsaved, id]);
  async function save({ translation, version }: ReturnType<typeof toValues>) {
    try {
      // The version comes from the form's values and not from `text`, which may have been
      // refreshed since. Taking the fresh one would overwrite a colleague's words without a
      // conflict.
      await onReview({ translation }, version);
    } catch (failure) {
      // A conflict that brings no copy leaves `theirs` empty, so the message then has no text to
      // quote.
      if (isVersionConflict(failure)) setTheirs(parse(optional(SiteText), conflictCopyOf(failure))?.translation ?? "");
      // Passed on so that the form learns of the failure. It also skips `onEditing(false)` below,
      // which keeps the user's words on screen.
      throw failure;
    }
    onEditing(false);
  }
  // Shared by both kinds of field. The source decides which one is shown, not the translation, so
  // an HTML original gets the rich field even when its translation is still empty.
  const field = { name: "translation", label: t("editLabel"), required: true };
  return (
    <Form
      draftName={`translation:${id}`}
      initialValues={toValues(text)}
      valuesOf={(copy) => toValues(parse(SiteText, copy))}
      conflictTexts={{
        message: sentences(t("conflict.body"), theirs),
        loadTheirs: t("conflict.useTheirs"),
        keepMine: t("conflict.keepMine"),
      }}
      onSubmit={save}
    >
      <TellUnsaved onUnsaved={tell} />
      {theirs && <CloseOnceSettled onClose={() => onEditing(false)} />}
      {isHtml(text.source) ? (
        <SiteTextField {...field} brandId={brandId} siteId={siteId} height={160} />
      ) : (
        <TextAreaField {...field} />
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <SubmitButton size="sm">{t("saveEdit")}</SubmitButton>
        <Button variant="ghost" size="sm" onClick={() => onEditing(false)}>
          {common("cancel")}
        </Button>
      </div>
    </Form>
  );
}

/** After a conflict, nothing is left to edit once the stored text is the user's, or has taken its place. */
function CloseOnceSettled({ onClose }: { onClose: () => void }) {
  const { isDirty } = useForm();
  // `onClose` is a new function on each render. As an effect event it can be called in its latest
  // form without being a dependency that runs the effect again.
  const close = useEffectEvent(onClose);
  // The effect also runs on mount, which is why this component is mounted only after a conflict: a
  // form that has just been opened has no changes yet and would close at once.
  useEffect(() => {
    if (!isDirty) close();
  }, [isDirty]);
  return null;
}
