/*
 * Lists the texts of one language for a person to accept or rewrite, and publishes or unpublishes
 * that language. Two states lie over the loaded list: the ids of texts with unsaved words, which
 * block publishing and accepting all and guard the way back, and the texts being edited, which
 * stay in view after they leave the list. A decision goes through `review` or `acceptAll`, closes
 * the undo messages it outdates, and may then offer to publish.
 */
import { useCallback, useEffect, useId, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { closeToast, showToast } from "@/kit/popups/toast";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { LanguageName, LanguageProgress } from "./LanguageRow";
import { textsPath, textsQuery, type SiteLanguage, type SiteText, type TextReview } from "./site-languages";
import { TranslatedText, undoOf } from "./TranslatedText";
import { useSiteTranslationMutations } from "./useSiteTranslationMutations";

/**
 * The order is that of the menu. Each value is sent as the `status` filter and also names its
 * label under `filters`, so a new one needs a translation too.
 */
const FILTERS = ["needs_review", "stale", "all", "accepted", "edited", "pending", "failed"];
const NONE: ReadonlySet<string> = new Set();

interface LanguageReviewProps {
  brandId: string;
  siteId: string;
  language: SiteLanguage;
  /**
   * Hears `true` when the first unsaved text appears, and `false` when the last one is gone or
   * this screen closes.
   */
  onUnsaved: (isUnsaved: boolean) => void;
  onBack: () => void;
}

/** The texts of one language, to be checked before visitors read them. */
export function LanguageReview({ brandId, siteId, language, onUnsaved, onBack }: LanguageReviewProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  const { t: general } = useTranslation("websiteBuilder");
  const { locale, isPublished, counts, jobStatus } = language;
  const id = useId();
  const { confirm, dialog } = useConfirm();
  const { review, acceptAll, publish, unpublish } = useSiteTranslationMutations(brandId, siteId);
  const texts = useShowMore(textsQuery(brandId, siteId, locale), {
    filters: { status: "needs_review" },
    prefix: "text-",
  });
  const { status } = texts.filters;

  // What Orin finishes meanwhile comes into the list.
  const progress = `${jobStatus} ${counts.pending}`;
  // Starts with the value of the first render, so that opening the screen causes no extra refresh.
  // A later step, say from "running 12" to "running 9", does cause one.
  const seen = useRef(progress);
  useEffect(() => {
    if (seen.current !== progress) void refresh({ path: textsPath(brandId, siteId, locale) });
    seen.current = progress;
  }, [progress, brandId, siteId, locale]);

  const [unsaved, setUnsaved] = useState(NONE);
  const hasUnsaved = unsaved.size > 0;
  // Takes the id out before it may add it again, and makes a new set because React ignores a
  // changed one that is the same object. Working from the previous state lets several texts report
  // at once, and lets the function keep its identity between renders.
  const tell = useCallback(
    (textId: string, isUnsaved: boolean) =>
      setUnsaved((all) => new Set([...[...all].filter((each) => each !== textId), ...(isUnsaved ? [textId] : [])])),
    [],
  );
  useEffect(() => {
    // Depends on the yes or no and not on the set, so a second unsaved text doesn't make the
    // parent hear `false` and `true` again. The cleanup also covers leaving the screen.
    if (!hasUnsaved) return undefined;
    onUnsaved(true);
    return () => onUnsaved(false);
  }, [hasUnsaved, onUnsaved]);

  // A text that is being edited stays where it is, whatever becomes of the list.
  const [edited, setEdited] = useState<{ text: SiteText; at: number }[]>([]);
  // Puts each edited text that the list no longer has back at the index where its editing began.
  // One opened at index 2 becomes the third row again; if the list is now shorter than that, it
  // goes to the end. A text that is still listed is left alone, so its newest row is shown.
  const withEdited = (rows: SiteText[]) =>
    edited.reduce(
      (shown, { text, at }) => (shown.some((each) => each.id === text.id) ? shown : shown.toSpliced(at, 0, text)),
      rows,
    );

  // The offer stays while the counts change, and its question names them.
  const current = useRef(language);
  // The message's button may be pressed many renders after it was shown, and its callback would
  // still hold the old `language`; the ref gives it the latest. `void` keeps the assigned object
  // from being returned as the effect's cleanup.
  useEffect(() => void (current.current = language), [language]);
  /** The website's own "Publish" leaves its languages as they are. */
  const offerPublish = () =>
    showToast(general("collectionItems.toasts.savedForNextPublish"), "success", {
      id: "translation",
      action: { label: t("publishChanges"), onClick: () => publish.start(current.current) },
    });
  // Its button asks in here.
  useEffect(() => () => closeToast("translation"), []);
  async function decide(text: SiteText, change: TextReview, version: number | null) {
    // If this rejects, the undo message stays, nothing is offered, and the row that asked receives
    // the error.
    await review({ locale, text, review: change, version });
    closeToast(undoOf(text));
    // New words always lead to the offer when the language is published. A mere acceptance does so
    // only for a text that isn't live yet.
    if (isPublished && ("translation" in change || (change.status === "accepted" && !text.isLive))) offerPublish();
  }
  async function acceptEach() {
    // Judges by the rows loaded under the present filter, whereas `acceptAll` is given the whole
    // language. With no rows loaded there is no offer.
    const isNew = texts.data?.some(({ isLive }) => !isLive);
    await acceptAll(language);
    for (const text of texts.data ?? []) if (text.status === "needs_review") closeToast(undoOf(text));
    if (isPublished && isNew) offerPublish();
  }

  async function leave() {
    // Without unsaved words the question is skipped and the way back is immediate.
    const isAgreed =
      !hasUnsaved ||
      (await confirm({
        title: general("common:unsavedChangesTitle"),
        message: t("confirmDiscard"),
        confirmLabel: general("editor.discardChanges"),
        tone: "danger",
      }));
    if (isAgreed) onBack();
  }
  // At least one text must be neither pending nor failed. Of 10 texts, 4 pending and 6 failed
  // leave none, so publishing is blocked; with 5 failed, one is translated and that is enough.
  const isTranslated = counts.total > counts.pending + counts.failed;
  // Both disables the publish button and is shown below it as the reason. A missing translation is
  // named before unsaved words.
  const whyNot = !isTranslated ? t("publishWhenTranslated") : hasUnsaved ? t("saveEditsFirst") : undefined;
  const options = FILTERS.map((value) => ({ value, label: t(`filters.${value}`) }));
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <Button
        variant="ghost"
        size="sm"
        fitContent
        className="tw:-ml-2"
        startIcon={<Icon name="chevron-left" size={16} />}
        onClick={() => void leave()}
      >
        {t("back")}
      </Button>
      <LanguageName language={language} />
      <LanguageProgress language={language} />
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          variant="tertiary"
          size="sm"
          disabled={!!whyNot}
          isLoading={publish.isPending}
          onClick={() => publish.start(language)}
        >
          {t(isPublished ? "publishChanges" : "publish")}
        </Button>
        <Button
          variant="tertiary"
          size="sm"
          data-confirms
          disabled={!counts.needsReview || hasUnsaved}
          isLoading={acceptAll.isPending}
          onClick={() => {
            // Lets go of the rows that were held in place, so that accepted texts can leave the
            // list. No words are lost, because the button is disabled while any are unsaved. The
            // empty `catch` keeps a failed write from becoming an unhandled rejection.
            setEdited([]);
            void acceptEach().catch(() => {});
          }}
        >
          {t("acceptAll")}
        </Button>
        {isPublished && (
          <Button variant="secondary" size="sm" onClick={() => unpublish.start(language)}>
            {t("unpublish")}
          </Button>
        )}
      </div>
      {whyNot && <p className="tw:text-xs tw:text-ink-soft">{whyNot}</p>}
      <FormControl label={t("filterLabel")} htmlFor={id}>
        <Select
          id={id}
          options={options}
          value={options.find(({ value }) => value === status)}
          onChange={(option) => option && texts.setFilters({ status: option.value })}
        />
      </FormControl>
      <LoadState
        of={texts}
        loading={<LoadingPanel rows={4} label={t("loadingTexts")} />}
        failedTitle={t("textsError")}
        isEmpty={(rows) => !withEdited(rows).length}
        empty={
          <EmptyState
            iconName="chat-bubble"
            title={t("noTexts.title")}
            description={t(status === "all" ? "noTexts.all" : "noTexts.filtered")}
          />
        }
      >
        {(rows) => (
          <>
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {withEdited(rows).map((text, at) => (
                <TranslatedText
                  key={text.id}
                  brandId={brandId}
                  siteId={siteId}
                  text={text}
                  locale={locale}
                  hasLeftList={!rows.some((each) => each.id === text.id)}
                  isEditing={edited.some((each) => each.text.id === text.id)}
                  onEditing={(isEditing) =>
                    setEdited((all) => [
                      ...all.filter((each) => each.text.id !== text.id),
                      ...(isEditing ? [{ text, at }] : []),
                    ])
                  }
                  onUnsaved={tell}
                  onReview={(change, version) => decide(text, change, version)}
                />
              ))}
            </ul>
            <ShowMoreButton of={texts} label={t("showMore")} />
          </>
        )}
      </LoadState>
      {dialog}
      {publish.dialog}
      {unpublish.dialog}
    </div>
  );
}
