/*
 * Edits one section of a venue page, or writes a new one, and copes with a teammate changing or
 * removing the same section meanwhile. The section as opened is compared with the live list in
 * page.sections: if it has vanished, saving adds it anew; if a save didn't go through and the list
 * holds another version, that version is shown and the next save builds on it. SectionConflict
 * draws the notice for this and also serves the cards outside the editor.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { withEdits, type Undivided } from "@/kernel/form/form-values";
import type { Submission } from "@/kernel/form/useFormState";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { languageName } from "./language-name";
import type { VenuePageMutations } from "./useVenuePageMutations";
import { TEXTS_OF, type SectionKind, type VenuePageSection, type VenueSectionInput } from "./venue-page";

type Values = Required<VenueSectionInput>;

/** Nobody's answer stands under somebody else's question. */
const UNDIVIDED: Undivided<Values> = [["heading", "body"]];

/**
 * One of the two is enough: a heading over an empty body passes, while spaces in both don't. The
 * same test blocks the submit button and shows the note that explains why.
 */
const lacksWords = ({ heading, body }: Values) => !heading.trim() && !body.trim();

interface Props {
  kind: SectionKind;
  /** As it was when the editor opened; none for a new one. */
  opened?: VenuePageSection;
  languages: string[];
  page: VenuePageMutations;
  onClose: () => void;
}

export function VenueSectionEditor({ kind, opened, languages, page, onClose }: Props) {
  const { t } = useTranslation("venuePages", { keyPrefix: TEXTS_OF[kind] });
  const { locale } = useFormat();
  const [hasCollided, setCollided] = useState(false);
  // Looked up afresh on each render, so a refreshed list is noticed while the dialog is open. A
  // new section has no opened id and finds nothing.
  const current = page.sections.find(({ id }) => id === opened?.id);
  const isGone = !!opened && !current;
  // Set only after an unsuccessful save and only once the list holds a different version. If
  // version 4 was opened and the list now has 5, this is version 5; while the list still has 4 it
  // stays undefined and the notice offers a reload instead.
  const theirSection = hasCollided && current?.version !== opened?.version ? current : undefined;
  const isMultilingual = languages.length > 1;

  // Turns a section into form values, or gives the starting values of a new one, which is
  // published by default. The language must be one the venue offers, or the select would hold a
  // value without an option: a de-AT locale gives de, and with only en and fr on offer the result
  // is en. Without any languages it is an empty string.
  function valuesOf(section?: VenuePageSection): Values {
    const language = section?.sourceLanguage ?? locale.slice(0, 2);
    return {
      heading: section?.heading ?? "",
      body: section?.body ?? "",
      isPublished: section?.isPublished ?? true,
      sourceLanguage: languages.includes(language) ? language : (languages[0] ?? ""),
    };
  }

  async function save(values: Values, { saved, keepEditing }: Submission<Values>) {
    // What this user hasn't touched stays as a teammate has it by now.
    const seen = theirSection ?? opened;
    // A section that is gone has no newer state to merge with, so the form's values are taken
    // whole. Otherwise, if the user changed just the publish toggle, a teammate's newer heading
    // and body are kept; editing either of those two brings both along.
    const { sourceLanguage, ...words } = seen && !isGone ? withEdits(valuesOf(seen), saved, values, UNDIVIDED) : values;
    // The language is sent only when the user could see and choose it.
    const input = { ...words, ...(isMultilingual && { sourceLanguage }) };
    // The section passed along is the one the user has last been shown, not simply the newest in
    // the list. Passing current here would let a save go over a change nobody has seen. When the
    // opened section has vanished, the words go out as an addition of the same kind.
    const isSaved = await page.change(
      opened && current
        ? { action: "save", section: theirSection ?? opened, input }
        : { action: "add", input: { ...input, kind } },
    );
    setCollided(!isSaved);
    // Keeps the dialog and its words open for another attempt.
    if (!isSaved) keepEditing();
  }

  // Only an existing section has a draftPlace, keyed by its id, so drafts of different sections
  // don't mix. The two notices exclude each other: one needs the section to be gone, the other
  // needs it to be in the list.
  return (
    <FormDialog<Values>
      size="lg"
      title={t(opened ? "editor.editTitle" : "editor.addTitle")}
      submitLabel={t(isGone ? "editor.addAsNew" : "editor.save")}
      cancelLabel={t("editor.cancel")}
      draftPlace={opened && `venue-section/${opened.id}`}
      initialValues={valuesOf(opened)}
      undivided={UNDIVIDED}
      // Words that outlived a reload were typed over an older version.
      now={opened && (async () => valuesOf(opened))}
      isSubmitDisabled={lacksWords}
      actions={({ values }) =>
        lacksWords(values) && <p className="tw:self-center tw:text-sm tw:text-ink-soft">{t("editor.needWords")}</p>
      }
      onSubmit={save}
      onClose={onClose}
    >
      {isGone && (
        <Callout role="alert" iconName="warning">
          {t("errors.sectionGone")}
        </Callout>
      )}
      {hasCollided && current && (
        <SectionConflict kind={kind} theirSection={theirSection} onReload={page.reloadAfterConflict} />
      )}
      <TextField
        name="heading"
        label={t("editor.heading")}
        hint={t("editor.headingHint")}
        placeholder={t("editor.headingPlaceholder")}
        isFirst
      />
      <TextAreaField name="body" rows={7} label={t("editor.body")} placeholder={t("editor.bodyPlaceholder")} />
      {isMultilingual && (
        <SelectField
          name="sourceLanguage"
          label={t("editor.language")}
          hint={t("editor.languageHint")}
          options={languages.map((value) => ({ value, label: languageName(value, locale) }))}
        />
      )}
      <ToggleField name="isPublished" label={t("published")} hint={t("publishedHint")} />
    </FormDialog>
  );
}

interface ConflictProps {
  kind: SectionKind;
  /**
   * Given when the newer text is at hand; it is then shown for comparison. Without it the notice
   * offers the reload button.
   */
  theirSection?: VenuePageSection;
  onReload: () => unknown;
}

export function SectionConflict({ kind, theirSection, onReload }: ConflictProps) {
  const { t } = useTranslation("venuePages", { keyPrefix: `${TEXTS_OF[kind]}.conflict` });
  return (
    <Callout role="alert" iconName="warning">
      <p className="tw:font-semibold">{t("title")}</p>
      <p>{t("message")}</p>
      {theirSection ? (
        <>
          <div className="tw:rounded-control tw:bg-surface tw:p-3 tw:text-ink tw:wrap-anywhere">
            <p className="tw:text-sm tw:text-ink-soft">{t("theirsTitle")}</p>
            <p className="tw:font-semibold">{theirSection.heading}</p>
            <p className="tw:whitespace-pre-line">{theirSection.body}</p>
          </div>
          <p>{t("yoursBelow")}</p>
        </>
      ) : (
        <Button variant="tertiary" size="xs" fitContent onClick={onReload}>
          {t("reload")}
        </Button>
      )}
    </Callout>
  );
}
