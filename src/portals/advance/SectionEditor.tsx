/*
 * Shows one section of an advance and saves what the act's team enters. SectionEditor puts the
 * form into a collapsible card, or leaves it bare inside the travel party's card. SectionForm then
 * chooses between the fields and, after a sign-off, the plain Answers, with Files beneath either.
 * fieldsOf names the fields for both views, so they agree on what belongs to a section. Saving
 * sends only what changed, and marking as complete is a second call that follows a successful
 * save.
 */
import { useState } from "react";
import { ADVANCE_FIELDS } from "@/artists/advance-fields";
import { AdvanceFileField } from "@/artists/AdvanceFileField";
import { useAdvancingLabels } from "@/artists/useAdvancingLabels";
import { Form, FormFailure } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { TextAreaField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { showToast } from "@/kit/popups/toast";
import { Callout } from "@/kit/status/Callout";
import { isLastSaved, SaveButton } from "../page/SaveButton";
import type { AdvanceSection, PortalPartProps } from "./advance-link";
import { useAdvanceSectionActions } from "./useAdvancePortalActions";

interface SectionEditorProps extends PortalPartProps {
  section: AdvanceSection;
  /** It stands in a card that has its title already. */
  isInside?: boolean;
}

/** The travel party and the allowances have places of their own on the page. */
const TOLD_ELSEWHERE = ["members", "quota"];

/**
 * The cards set this as their id and goTo looks it up, so a key may have only one element on the
 * page. That is why a section inside the travel party's card gets no id of its own.
 */
export const sectionElementId = (key: string): string => `advance-section-${key}`;

/** What a section asks for. One of the event team's own has a single answer. */
function fieldsOf({ key, label, fields }: AdvanceSection): string[] {
  // The cast is for the compiler only: a key that isn't in ADVANCE_FIELDS gives undefined. A
  // section with a label then gets the single field "details", and one without a label gets just
  // the names that already have a stored entry.
  const usual = ADVANCE_FIELDS[key as keyof typeof ADVANCE_FIELDS] ?? (label ? ["details"] : []);
  // The usual names come first in their order, then stored ones that the list doesn't know. With
  // the usual stage_plot and input_list, and stored input_list and notes, the result is
  // stage_plot, input_list, notes; the Set drops the repeat.
  return [...new Set([...usual, ...Object.keys(fields)])].filter((name) => !TOLD_ELSEWHERE.includes(name));
}

/** One section of an advance, as the act's team fills it in. */
export function SectionEditor({ token, page, section, isInside }: SectionEditorProps) {
  const { t, sectionLabel } = useAdvancingLabels();
  const { key, label, contactComplete } = section;
  // Kept from the first render on purpose: a save can take the section off stillNeeded, and a live
  // value would then ask the card to close while somebody is still typing in it. contactComplete
  // isn't frozen, so marking the section complete does reach the card.
  const [isNeeded] = useState(page.stillNeeded.some((each) => each.key === key));
  const content = <SectionForm token={token} page={page} section={section} isInside={isInside} />;
  if (isInside) return content;
  return (
    <CollapsibleCard
      id={sectionElementId(key)}
      className="tw:scroll-mt-4"
      title={sectionLabel({ sectionKey: key, label }, page.performer.kind)}
      status={contactComplete && t("portal.youMarkedComplete")}
      closed={contactComplete || !isNeeded}
    >
      {content}
    </CollapsibleCard>
  );
}

/**
 * Leaves out fields without text, and says so in one line when none has any. The line breaks that
 * were typed into an answer are kept.
 */
function Answers({ page, section }: Omit<SectionEditorProps, "token">) {
  const { t, fieldLabel } = useAdvancingLabels();
  const answered = fieldsOf(section).filter((name) => section.fields[name]);
  if (!answered.length) return <p className="tw:text-ink-soft">{t("portal.noAnswers")}</p>;
  return (
    <DefinitionList>
      {answered.map((name) => (
        <DefinitionItem key={name} label={fieldLabel(section.key, name, page.performer.kind)}>
          <span className="tw:whitespace-pre-line">{section.fields[name]}</span>
        </DefinitionItem>
      ))}
    </DefinitionList>
  );
}

/**
 * Each section has a form and a draft place of its own, named by its key, so the text typed in one
 * section is kept apart from that of another.
 */
function SectionForm({ token, page, section, isInside }: SectionEditorProps) {
  const { t, sectionLabel, fieldLabel } = useAdvancingLabels();
  const { save, complete } = useAdvanceSectionActions(token);
  const { key, label, fields, missingFields, version } = section;
  const [showsAll, setShowsAll] = useState(false);
  const names = fieldsOf(section);
  // Each field starts as a string, an empty one if nothing is stored, so that the comparison on
  // submit doesn't take undefined for a change. The version travels with the values, so
  // saved.version belongs to the same reading as saved.fields.
  const initialValues = { fields: Object.fromEntries(names.map((name) => [name, fields[name] ?? ""])), version };
  return (
    <Form
      aria-label={sectionLabel({ sectionKey: key, label }, page.performer.kind)}
      draftPlace={`advance-section/${key}`}
      initialValues={initialValues}
      onSubmit={async (values, { saved, intent }) => {
        // Sends only the fields that differ from the saved ones. If the team typed a stage plot
        // and the event's team has meanwhile written the input list, the input list isn't part of
        // the request and can't be overwritten by the older text.
        const changed = Object.entries(values.fields).filter(([name, text]) => text !== saved.fields[name]);
        const completes = intent === "complete";
        if (changed.length)
          await save({
            section,
            fields: Object.fromEntries(changed),
            seen: saved.fields,
            version: saved.version,
            completes,
          });
        // Reached only if the save succeeded or nothing had changed, since a rejected save leaves
        // the handler. One Save can send several sections, so the toast waits for the last of
        // them. Completing shows no toast from here.
        const isLast = isLastSaved(key);
        // By itself: what was saved before is saved, whatever becomes of this.
        if (completes) complete.start({ section, read: values.fields });
        else if (isLast) showToast(t("portal.saved"));
      }}
    >
      {({ values, submit, isDirty, isSubmitting }) => {
        // A field counts as asked when it has a stored answer, holds typed text or is listed as
        // missing. The typed text matters because a field with unsaved words must not be folded
        // away.
        const isAsked = (name: string) => !!fields[name] || !!values.fields[name] || missingFields.includes(name);
        // Folds only if some fields are asked and some aren't. With six names of which two are
        // asked, two are shown and the button offers four more. With none asked, all six are
        // shown, as the button would otherwise stand alone.
        const hasFold = !showsAll && names.some(isAsked) && !names.every(isAsked);
        const shown = hasFold ? names.filter(isAsked) : names;
        const { signedOff } = page.advance;
        // A sign-off turns the section into plain answers only if nothing unsaved is in it.
        // Otherwise the fields stay with a note above them, so that the typed text can be copied,
        // though Save and the completing button are gone.
        if (signedOff && !isDirty)
          return (
            <>
              <Answers page={page} section={section} />
              <Files token={token} page={page} section={section} />
            </>
          );
        return (
          <>
            {signedOff && <Callout iconName="copy">{t("common:linkPages.unsent")}</Callout>}
            {shown.map((name) => (
              <TextAreaField
                key={name}
                name={`fields.${name}`}
                rows={1}
                autoResize
                label={name === "details" ? t("portal.details") : fieldLabel(key, name, page.performer.kind)}
                placeholder={missingFields.includes(name) ? t("portal.fieldPlaceholder") : undefined}
              />
            ))}
            {hasFold && (
              <Button variant="tertiary" size="sm" fitContent onClick={() => setShowsAll(true)}>
                {t("actions.moreDetails", { count: names.length - shown.length })}
              </Button>
            )}
            <Files token={token} page={page} section={section} />
            <FormFailure />
            <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
              {isDirty && !signedOff && <SaveButton name={key}>{t("portal.save")}</SaveButton>}
              {section.contactComplete && isInside && (
                <p className="tw:text-sm tw:text-ink-soft">{t("portal.youMarkedComplete")}</p>
              )}
              {!section.contactComplete && !signedOff && (
                <Button
                  variant="tertiary"
                  wraps
                  startIcon={<Icon name="check-mark" size={16} />}
                  disabled={isSubmitting}
                  isLoading={complete.isPending}
                  onClick={() => submit("complete")}
                >
                  {t("portal.markComplete")}
                </Button>
              )}
            </div>
          </>
        );
      }}
    </Form>
  );
}

/**
 * Adding takes two steps: the button opens the field, and a finished upload closes it. After a
 * failed upload the field stays open for another try; the empty handler there keeps the rejection
 * from going unhandled.
 */
function Files({ token, page, section }: SectionEditorProps) {
  const { t } = useAdvancingLabels();
  const { upload } = useAdvanceSectionActions(token);
  const [isAdding, setAdding] = useState(false);
  const canAdd = !page.advance.signedOff;
  const { files } = section;
  // Files already given stay listed after a sign-off; only the adding ends.
  if (!canAdd && !files.length) return null;
  return (
    <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
      {files.length > 0 && <h3 className="tw:text-sm tw:font-medium">{t("sheet.files")}</h3>}
      <ul className="tw:empty:hidden">
        {files.map(({ id, name, sensitive }) => (
          <li key={id} className="tw:flex tw:items-center tw:gap-2 tw:wrap-anywhere">
            {sensitive && <Icon name="lock" size={14} />}
            {name}
          </li>
        ))}
      </ul>
      {canAdd && !isAdding && (
        <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" size={14} />} onClick={() => setAdding(true)}>
          {t("portal.addFile")}
        </Button>
      )}
      {canAdd && isAdding && (
        <div className="tw:w-full">
          <AdvanceFileField
            sectionKey={section.key}
            label={t("portal.addFile")}
            isUploading={upload.isPending}
            onUpload={(file, isSensitive) =>
              void upload({ section, file, isSensitive }).then(
                () => setAdding(false),
                () => {},
              )
            }
          />
        </div>
      )}
    </div>
  );
}
