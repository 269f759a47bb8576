/*
 * Shows one section of an act's sheet as a collapsible card with its answers, notes, status and
 * files. Editors get a form and others a plain list, both drawing their field names from the same
 * helper. Saving, changing the status and accepting a filled-in answer all go through the form's
 * single submit, told apart by an intent string, so text typed so far is sent with each of them.
 * Files are uploaded separately, outside the form. Whether something is unsaved is reported
 * upwards, and also keeps the form in place if editing ends meanwhile.
 */
import { useCallback, useState } from "react";
import { Link } from "react-router";
import { fileAddress } from "@/kernel/api/file-address";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { TextAreaField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { useWorkspace } from "@/workspace/useWorkspace";
import { ADVANCE_FIELDS } from "../advance-fields";
import { AdvanceFileField } from "../AdvanceFileField";
import type { AdvanceSection } from "../advancing";
import { isPassport } from "../document-kinds";
import { useAdvancingLabels } from "../useAdvancingLabels";
import type { AdvanceActions } from "./useAdvanceActions";

/**
 * The choices in the order in which the select shows them. The values are sent as they are and are
 * also the keys for their labels.
 */
const STATUSES = ["not_started", "requested", "received", "needs_changes", "confirmed"];
/**
 * The parts below take subsets of these props, so a change here reaches them too.
 */
interface SectionCardProps {
  section: AdvanceSection;
  participantKind: string;
  canEdit: boolean;
  /**
   * Shared with the other cards that are given the same object, which matters for telling whose
   * upload is running.
   */
  actions: AdvanceActions;
  /** Several sections can be edited at once; whoever shows them asks before they are left. */
  onUnsaved: (isUnsaved: boolean) => void;
}

/**
 * What the form holds. The version has no input; it records which state of the section the typing
 * started from.
 */
interface SectionValues {
  /**
   * Keyed by field name, with empty text for a field that has no answer.
   */
  fields: Record<string, string>;
  notes: string;
  version: number;
}

/** One section of an act's sheet. */
export function SectionCard({ section, participantKind, canEdit, actions, onUnsaved }: SectionCardProps) {
  const { t, sectionLabel, formatDate } = useAdvancingLabels();
  const { status, fields, orinFields, dueDate } = section;
  // Keys of orinFields are field names and the values say where an answer came from, so this
  // counts the answers that carry such a source.
  const count = Object.keys(orinFields).length;
  // True once a requested section has at least one field that orinFields doesn't list. With
  // answers for hotel and arrival and only hotel listed, the card starts open; with both listed it
  // starts closed.
  const isAnsweredInPart = status === "requested" && Object.keys(fields).some((name) => !(name in orinFields));
  // What somebody is typing stays when a colleague signs the advance off.
  const [isTyping, setTyping] = useState(false);
  // Memoised so that TellUnsaved gets the same function from render to render for as long as
  // onUnsaved is the same.
  const tellUnsaved = useCallback(
    (isUnsaved: boolean) => {
      // Both are needed: the local flag keeps the form mounted, and the callback lets the parent
      // ask before leaving.
      setTyping(isUnsaved);
      onUnsaved(isUnsaved);
    },
    [onUnsaved],
  );
  // Received and partly answered sections start open, since there is something in them to look at.
  // The due date is dropped from the header once the section is confirmed.
  return (
    <CollapsibleCard
      closed={status !== "received" && !isAnsweredInPart}
      title={sectionLabel(section, participantKind)}
      status={
        <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5">
          <StatusBadge
            size="small"
            status={status}
            texts="eventAdvancing:sectionStatus"
            exceptions={{ requested: "orin", needs_changes: "danger" }}
          />
          {count > 0 && <Badge size="small" variant="orin" text={t("sheet.orinCount", { count })} />}
          {section.contactComplete && <Badge size="small" text={t("sheet.contactMarkedComplete")} />}
          {dueDate && status !== "confirmed" && t("list.dueOn", { date: formatDate(dueDate) })}
        </span>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {section.sectionKey === "guest_list" && fields.names && <GuestsNeedTickets />}
        {canEdit || isTyping ? (
          <SectionForm {...{ section, participantKind, actions }} onUnsaved={tellUnsaved} />
        ) : (
          <SectionAnswers {...{ section, participantKind }} />
        )}
        <SectionFiles {...{ section, canEdit, actions }} />
      </div>
    </CollapsibleCard>
  );
}

/** Nobody at the door knows an act's guests by this list. */
function GuestsNeedTickets() {
  const { t } = useAdvancingLabels();
  const { eventId } = useWorkspace();
  // The notice itself is for everybody who sees the card; only the link depends on this right.
  const sendsTickets = useMay("event.guests");
  return (
    <Callout>
      {t("sheet.guestsNeedTickets")}
      {sendsTickets && (
        <Link to={`/event/${eventId}/guest-tickets`} className="tw:link">
          {t("nav:titles.guest-tickets")}
        </Link>
      )}
    </Callout>
  );
}

/**
 * Known fields come first in their set order, then stored ones that aren't known, without repeats:
 * known a and b with stored b and c give a, b, c. A section key without known fields yields just
 * the stored names.
 */
const fieldsOf = ({ sectionKey, fields }: AdvanceSection): string[] => [
  ...new Set([...(ADVANCE_FIELDS[sectionKey as keyof typeof ADVANCE_FIELDS] ?? []), ...Object.keys(fields)]),
];

/**
 * What is needed to name and show answers, without the means to change them.
 */
type SectionPartProps = Pick<SectionCardProps, "section" | "participantKind">;

/**
 * The read-only view. If there are neither answers nor notes, it says that the section isn't
 * started, whatever its status is.
 */
function SectionAnswers({ section, participantKind }: SectionPartProps) {
  const { t, fieldLabel } = useAdvancingLabels();
  // Known fields without an answer are left out here, while the form does list them.
  const answered = fieldsOf(section).filter((name) => section.fields[name]);
  return (
    <DefinitionList>
      {answered.map((name) => (
        <DefinitionItem key={name} label={fieldLabel(section.sectionKey, name, participantKind)}>
          <span className="tw:whitespace-pre-line">{section.fields[name]}</span>
        </DefinitionItem>
      ))}
      {section.notes && <DefinitionItem label={t("sheet.notesLabel")}>{section.notes}</DefinitionItem>}
      {!answered.length && !section.notes && t("sectionStatus.not_started")}
    </DefinitionList>
  );
}

/**
 * Splits the fields into those to show at once and those behind a button. The split follows the
 * stored section and not the typed text, so a field doesn't move while somebody is writing in it.
 */
function SectionForm({ section, participantKind, actions, onUnsaved }: Omit<SectionCardProps, "canEdit">) {
  const { t, sectionStatusLabel } = useAdvancingLabels();
  const [showsAll, setShowsAll] = useState(false);
  const names = fieldsOf(section);
  // A field counts as asked if it has an answer or is listed as missing.
  const isAsked = (name: string) => !!section.fields[name] || section.missingFields.includes(name);
  const [asked, others] = [names.filter(isAsked), names.filter((name) => !isAsked(name))];
  // Folding makes sense only with something on both sides. With two asked fields out of six, four
  // wait behind the button; with none asked, all six are shown at once.
  const hasFold = asked.length > 0 && others.length > 0;
  // Every name gets a text, even if empty, so that the comparison on submit doesn't take an
  // unanswered field for a changed one.
  const initialValues: SectionValues = {
    fields: Object.fromEntries(names.map((name) => [name, section.fields[name] ?? ""])),
    notes: section.notes ?? "",
    version: section.version,
  };
  const field = (name: string) => <AnswerField key={name} {...{ name, section, participantKind }} />;
  const statuses = STATUSES.map((value) => ({ value, label: sectionStatusLabel(value) }));

  return (
    <Form
      aria-label={section.label || section.sectionKey}
      draftPlace={`advance-section/${section.id}`}
      initialValues={initialValues}
      onSubmit={({ fields, notes, version }, { saved, intent = "" }) => {
        // "status received" becomes the action "status" with the value "received". A plain save
        // has no intent, so both parts are empty and only edits are sent. Splitting is at spaces,
        // so the value itself mustn't contain one.
        const [what, value = ""] = intent.split(" ");
        // Compared with what the form started from, not with the section as it is now, so a
        // colleague's newer answer doesn't pass for an edit made here.
        const changed = Object.entries(fields).filter(([name, text]) => text !== saved.fields[name]);
        // The act's team answers meanwhile. Only what is changed is sent, so nothing else of theirs is in the way.
        const isTaken =
          changed.some(([name]) => (section.fields[name] ?? "") !== saved.fields[name]) ||
          (notes !== saved.notes && (section.notes ?? "") !== saved.notes);
        // Each key is present only if it applies, because a key with an old value would write over
        // something newer. Notes cleared or left with blanks alone are sent as null.
        const patch = {
          ...(changed.length > 0 && { fields: Object.fromEntries(changed) }),
          ...(notes !== saved.notes && { notes: notes.trim() || null }),
          ...(what === "status" && { status: value }),
          ...(what === "accept" && { acceptOrinFields: [value] }),
        };
        // Say typing began at version 3 and the section is now at 4. If the team answered a
        // different field, 4 is sent and the edit goes on top. If they changed the same field or
        // the same notes, 3 is sent, which shows that the edit was made without seeing theirs.
        return actions.saveSection({ section, patch, version: isTaken ? version : section.version });
      }}
    >
      {({ submit, reset, isDirty, isSubmitting }) => (
        <>
          {!names.length && <p className="tw:text-ink-soft">{t("sheet.customSectionHint")}</p>}
          {asked.map(field)}
          {hasFold && !showsAll && (
            <Button variant="tertiary" size="sm" fitContent onClick={() => setShowsAll(true)}>
              {t("actions.moreDetails", { count: others.length })}
            </Button>
          )}
          {(!hasFold || showsAll) && others.map(field)}
          <TextAreaField name="notes" rows={1} autoResize label={t("sheet.notesLabel")} hint={t("sheet.notesHint")} />
          <FormControl label={t("sheet.statusLabel")} htmlFor={`advance-status-${section.id}`} className="tw:sm:w-60">
            <Select
              id={`advance-status-${section.id}`}
              disabled={isSubmitting}
              options={statuses}
              value={statuses.find(({ value }) => value === section.status) ?? null}
              onChange={(option) => option && submit(`status ${option.value}`)}
            />
          </FormControl>
          <FormFailure />
          {isDirty && (
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              <SubmitButton>{t("actions.save")}</SubmitButton>
              <Button variant="tertiary" disabled={isSubmitting} onClick={reset}>
                {t("actions.discard")}
              </Button>
            </div>
          )}
          <TellUnsaved onUnsaved={onUnsaved} />
        </>
      )}
    </Form>
  );
}

/**
 * Has to be rendered inside the section's Form, since it reads the typed values and submits
 * through it.
 */
function AnswerField({ name, section, participantKind }: SectionPartProps & { name: string }) {
  const { t, fieldLabel } = useAdvancingLabels();
  const { values, submit, isSubmitting } = useForm<SectionValues>();
  // Empty text is a valid source and is shown as the event's records, so the test below is for
  // undefined and not for emptiness.
  const source = section.orinFields[name];
  // The note and its button go away as soon as the text differs from the stored answer, and come
  // back if the typing is undone. What gets accepted is therefore the answer on screen.
  const isByOrin = source !== undefined && values.fields[name] === section.fields[name];
  return (
    <div className="tw:flex tw:flex-col tw:gap-1.5">
      <TextAreaField
        name={`fields.${name}`}
        rows={1}
        autoResize
        label={fieldLabel(section.sectionKey, name, participantKind)}
      />
      {isByOrin && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          <Icon name="sparkle" size={14} />
          {t("sheet.filledByOrin", { source: source || t("sheet.eventRecords") })}
          <Button size="xs" variant="tertiary" disabled={isSubmitting} onClick={() => submit(`accept ${name}`)}>
            {t("actions.accept")}
          </Button>
        </div>
      )}
    </div>
  );
}

/**
 * Readers see the list only if there are files; editors can always add one.
 */
function SectionFiles({
  section,
  canEdit,
  actions: { addFile },
}: Omit<SectionCardProps, "participantKind" | "onUnsaved">) {
  const { t, formatInstant } = useAdvancingLabels();
  const { permissions } = useWorkspace();
  // Set back only after a successful upload. A failed one leaves the field open for another try,
  // and its rejection is caught so that it doesn't go unhandled.
  const [isAdding, setAdding] = useState(false);
  // Since addFile can be shared between cards, a pending upload counts here only if it is for this
  // section.
  const isUploading = addFile.isPending && addFile.pendingInput?.section.id === section.id;
  if (!canEdit && !section.files.length) return null;
  return (
    <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
      {section.files.length > 0 && (
        <>
          <h3 className="tw:text-sm tw:font-medium">{t("sheet.files")}</h3>
          <ul className="tw:flex tw:flex-col tw:gap-1">
            {section.files.map(({ id, name, url, sensitive, fromContact, createdAt }) => {
              // Without the permission, a file recognised as a passport by its name is still
              // listed, but as plain text without a link.
              const address = (permissions.canViewExtractedData || !isPassport({ name })) && fileAddress(url);
              return (
                <li key={id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:wrap-anywhere">
                  {sensitive && <Icon name="lock" size={14} />}
                  {address ? (
                    <a href={address} target="_blank" rel="noopener noreferrer">
                      {name}
                    </a>
                  ) : (
                    name
                  )}
                  {fromContact && <Badge size="small" text={t("sheet.fromContact")} />}
                  <span className="tw:text-sm tw:text-ink-soft">{formatInstant(createdAt)}</span>
                </li>
              );
            })}
          </ul>
        </>
      )}
      {canEdit && !isAdding && (
        <Button size="sm" variant="tertiary" startIcon={<Icon name="plus" size={14} />} onClick={() => setAdding(true)}>
          {t("actions.addFile")}
        </Button>
      )}
      {canEdit && isAdding && (
        <div className="tw:w-full">
          <AdvanceFileField
            sectionKey={section.sectionKey}
            label={t("actions.addFile")}
            isUploading={isUploading}
            onUpload={(file, isSensitive) =>
              void addFile({ section, file, isSensitive }).then(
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
