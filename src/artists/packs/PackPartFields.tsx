/*
 * Draws the form fields for one part of a pack, chosen by the part's kind. Values are read and
 * written through the surrounding form under names that begin with the part's place, so these
 * components keep no copy of them. The part itself is passed along only to decide which fields,
 * hints and options to show.
 */
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { eventDays } from "../event-days";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { hasOwn } from "./pack-rules";
import type { PackPart } from "./packs";
import { useDocumentPackParts } from "./useDocumentPackParts";

interface PartFieldsProps {
  /**
   * The current values, read for decisions; edits go through the form by name.
   */
  part: PackPart;
  /** The part's own name in the form. */
  at: string;
  audience: string;
}

/**
 * With at set to "items.2", the note's fields are "items.2.title" and "items.2.body". These names
 * must match those that the editor files its messages under.
 */
export function PackPartFields(props: PartFieldsProps) {
  const { t } = useDocumentPackLabels();
  const { part, at } = props;
  switch (part.kind) {
    case "file":
      return <FileFields part={part} at={at} />;
    case "note":
      return (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <TextField
            name={`${at}.title`}
            label={t("editor.noteTitle")}
            placeholder={t("editor.noteTitlePlaceholder")}
          />
          <TextAreaField
            name={`${at}.body`}
            label={t("editor.noteBody")}
            placeholder={t("editor.noteBodyPlaceholder")}
          />
        </div>
      );
    case "day_sheet":
      return <DaySheetFields {...props} />;
    // Kinds with nothing to fill in get a help text found by kind, such as "editor.contractHelp".
    // A new kind without fields needs such a text.
    default:
      return <p className="tw:text-ink-soft">{t(`editor.${part.kind}Help`)}</p>;
  }
}

function FileFields({ part, at }: Pick<PartFieldsProps, "part" | "at">) {
  const { t } = useDocumentPackLabels();
  // A file that was chosen earlier can be missing by now, so the field checks the part itself and
  // not just whether an id is filled in.
  const { files, privateCount, isFileMissing } = useDocumentPackParts();
  // The hint can hold either sentence, both or neither: one for having no files to offer, one for
  // the number of private files.
  const hint = sentences(
    !files.length && t("editor.noFiles"),
    privateCount > 0 && t("editor.privateFiles", { count: privateCount }),
  );
  return (
    <SelectField
      name={`${at}.documentId`}
      label={t("editor.file")}
      placeholder={t("editor.filePlaceholder")}
      isSearchable
      check={() => isFileMissing(part) && t("editor.errors.fileRequired")}
      hint={hint}
      options={files.map(({ id: value, name: label }) => ({ value, label }))}
    />
  );
}

function DaySheetFields({ part, at, audience }: PartFieldsProps) {
  const { t, dayLabel } = useDocumentPackLabels();
  const { ownersOf } = useDocumentPackParts();
  // Needed because choosing another scope also has to change a second field, scopeId.
  const { set } = useForm();
  const days = useCollection(eventDays).rows.map(({ date }) => date);
  const isTheirs = part.sheetScope === "theirs";
  // The part's present scope stays in the list even if the audience has no such thing, so the
  // select can still show its value after the audience was changed.
  const scopes = ["theirs", "department", "stage"].filter(
    (scope) => hasOwn(scope, audience) || scope === part.sheetScope,
  );
  // A change of scope clears scopeId, since the id of a department means nothing for a stage.
  // "theirs" needs no id, so the second select disappears. Leaving the day empty stands for every
  // day.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <FieldRow>
        <SelectField
          name={`${at}.sheetScope`}
          label={t("editor.sheet.whose")}
          hint={isTheirs && hasOwn("theirs", audience) && t(`editor.sheet.theirsHelp.${audience}`)}
          options={scopes.map((value) => ({ value, label: t(`editor.sheet.${value}`) }))}
          onChange={() => set(`${at}.scopeId`, null)}
        />
        {!isTheirs && (
          <SelectField
            name={`${at}.scopeId`}
            label={t(part.sheetScope === "stage" ? "editor.sheet.whichStage" : "editor.sheet.whichTeam")}
            isSearchable
            options={ownersOf(part).map(({ id: value, name: label }) => ({ value, label }))}
          />
        )}
      </FieldRow>
      <SelectField
        name={`${at}.dayDate`}
        label={t("editor.sheet.day")}
        placeholder={t("editor.sheet.everyDay")}
        isClearable
        options={days.toSorted().map((value) => ({ value, label: dayLabel(value) }))}
      />
    </div>
  );
}
