/*
 * Lists a website's languages and, once one is chosen, shows its review in place of the list. Both
 * views live on the same polled query, so the counts in an open review move along with Orin's
 * work. Adding languages and translating one again go through the same `translate` write, which
 * takes a list of locales.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/actions/Button";
import { MultiSelectField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { PanelProps } from "../editor/panels";
import { isTranslating, LanguageRow } from "./LanguageRow";
import { LanguageReview } from "./LanguageReview";
import { languagesQuery, type SiteLanguage } from "./site-languages";
import { useSiteTranslationMutations } from "./useSiteTranslationMutations";

/** Those that Orin translates into. */
const LOCALES =
  "bg ca cs cy da de el en es et fi fr ga hi hr hu id is it ja ko lt lv nb nl pl pt ro sk sl sr sv th tr uk vi zh";
/**
 * Twenty minutes, or 1,200,000 ms, as the limit for the polling below.
 */
const TRANSLATION_LIMIT_MS = 20 * 60_000;

/** The languages in which visitors can read a website. */
export function LanguagesPanel({ brandId, site, onUnsaved }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "languages" });
  const languages = usePolledQuery(languagesQuery(brandId, site.id), {
    // One language at work is enough to keep the whole list polled.
    isBusy: (all) => all.some(isTranslating),
    limit: TRANSLATION_LIMIT_MS,
  });
  // A row sends only its own locale, and the dialog may send several. `pendingInput` holds the
  // list that was sent, so just the rows named in it show as busy.
  const { translate } = useSiteTranslationMutations(brandId, site.id);
  const [isAdding, setIsAdding] = useState(false);
  // Keeps the locale and not the language itself, so that each poll hands the review fresh counts.
  // If the locale is no longer in the data, the list comes back by itself.
  const [reviewed, setReviewed] = useState<string>();

  const language = languages.data?.find(({ locale }) => locale === reviewed);
  // This return has to stay below the hooks, which React needs to run in the same order on every
  // render. The `key` gives each language a review with its own state, so unsaved ids and held
  // rows can't pass from one to another.
  if (language)
    return (
      <LanguageReview
        key={language.locale}
        brandId={brandId}
        siteId={site.id}
        language={language}
        onUnsaved={onUnsaved}
        onBack={() => setReviewed(undefined)}
      />
    );
  // Made once for two places: inside the empty state, and below the list when there is one.
  const add = (
    <Button variant="tertiary" startIcon={<Icon name="plus" size={16} />} onClick={() => setIsAdding(true)}>
      {t("add")}
    </Button>
  );
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <p className="tw:text-sm tw:text-ink-soft">{t("intro")}</p>
      <LoadState
        of={languages}
        loading={<LoadingPanel rows={3} label={t("loading")} />}
        failedTitle={t("loadError")}
        empty={
          <EmptyState iconName="chat-bubble" title={t("empty.title")} description={t("empty.body")} actions={add} />
        }
      >
        {(all) => (
          <>
            <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {all.map((each) => (
                <LanguageRow
                  key={each.locale}
                  language={each}
                  isBusy={!!translate.pendingInput?.includes(each.locale)}
                  onReview={() => setReviewed(each.locale)}
                  onTranslate={() => translate.start([each.locale])}
                />
              ))}
            </ul>
            <div>{add}</div>
          </>
        )}
      </LoadState>
      {isAdding && (
        <AddLanguages present={languages.data ?? []} onSubmit={translate} onClose={() => setIsAdding(false)} />
      )}
    </div>
  );
}

interface AddLanguagesProps {
  present: SiteLanguage[];
  /**
   * Returns the write's promise, which the form hands on to `FormDialog`.
   */
  onSubmit: (locales: string[]) => Promise<unknown>;
  onClose: () => void;
}

function AddLanguages({ present, onSubmit, onClose }: AddLanguagesProps) {
  const { t } = useTranslation("websiteBuilder");
  const locale = useLocale();
  // Names the languages in the user's own: "de" reads "German" in English and "Deutsch" in German.
  const names = new Intl.DisplayNames(locale, { type: "language" });
  // Languages the website already has are left out, as those are translated again from their row.
  // Sorting comes after naming, because the order of the codes isn't that of the names: in English
  // "de" comes before "fr", but "French" before "German". A code without a name is shown as it is.
  const options = LOCALES.split(" ")
    .filter((value) => !present.some((language) => language.locale === value))
    .map((value) => ({ value, label: names.of(value) ?? value }))
    .toSorted((one, other) => one.label.localeCompare(other.label, locale));
  return (
    <FormDialog
      title={t("languages.addTitle")}
      submitLabel={t("languages.translate")}
      size="sm"
      initialValues={{ locales: [] as string[] }}
      onSubmit={({ locales }) => onSubmit(locales)}
      onClose={onClose}
    >
      <p>{t("languages.addHint")}</p>
      <MultiSelectField
        name="locales"
        label={t("editor.shell.rail.languages")}
        options={options}
        isSearchable
        closeMenuOnSelect={false}
        required
      />
    </FormDialog>
  );
}
