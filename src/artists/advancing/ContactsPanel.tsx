/*
 * Lists an act's contacts in a card and lets an editor add, change, remove or ask them to fill in
 * the sheet. The contacts come from the advance passed in, and writes go through
 * useAdvanceActions, so the panel itself keeps only which dialog is open and for whom. Picking a
 * contact sets that state, the state mounts the form or the request dialog, and closing it clears
 * the state again. A line under each contact sums up the state of their link.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { PhoneLink } from "@/kit/phone/PhoneLink";
import { Callout } from "@/kit/status/Callout";
import { joined } from "@/kit/table/joined";
import { isValidEmail } from "@/kit/values/email-address";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { AdvanceContact } from "../advancing";
import { useAdvancingLabels } from "../useAdvancingLabels";
import type { AdvancePanelProps } from "./AdvanceDrawer";
import { RequestDialog } from "./RequestDialog";
import { useAdvanceActions, type ContactDraft } from "./useAdvanceActions";

/**
 * Starting values for somebody who isn't saved yet. Spread it first and the known details after
 * it, as the suggestions do, so that a suggested name and role win while whatever the suggestion
 * lacks stays blank. Version 0 goes along because a draft needs one and nothing is stored yet.
 */
const NOBODY: ContactDraft = {
  name: "",
  role: "",
  email: "",
  phone: "",
  company: "",
  notes: "",
  isMain: false,
  version: 0,
};

/** Who speaks for the act, and the links by which they fill in its sheet. */
export function ContactsPanel({ eventId, advance, canEdit }: AdvancePanelProps) {
  const { t, roleLabel } = useAdvancingLabels();
  const { eventName } = useWorkspace();
  // Menu items and suggestions use start, where nobody here waits for the outcome. The form calls
  // saveContact directly instead, because it needs the promise. The dialogs of removeContact and
  // stopLink must stay rendered at the end of the card.
  const { saveContact, removeContact, stopLink } = useAdvanceActions(eventId, advance);
  // A suggestion's source is only for display: it is split off before the rest becomes a draft,
  // and an empty one reads as "booking".
  const { collaborators, suggestedContacts } = advance;
  // Undefined means that the form is closed, "new" that it is open and blank, and a contact that
  // this one is edited.
  const [edited, setEdited] = useState<AdvanceContact | "new">();
  // Only the id is handed on, so the request dialog looks the contact up in the advance's current
  // list rather than use the copy kept here.
  const [asked, setAsked] = useState<AdvanceContact>();
  // What the form is filled from, looked up in the current list. Without a contact the form adds
  // one, and contactId is left out of the save.
  const contact = currentOf(collaborators, edited);

  return (
    <Card
      title={t("contacts.title")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        canEdit && (
          <Button
            size="sm"
            variant="tertiary"
            startIcon={<Icon name="plus" size={14} />}
            onClick={() => setEdited("new")}
          >
            {t("contacts.add")}
          </Button>
        )
      }
    >
      {!collaborators.length && <p className="tw:text-ink-soft">{t("contacts.empty")}</p>}
      {collaborators.map((each) => (
        <NamedItem
          as="article"
          key={each.id}
          aria-label={each.name}
          className="tw:flex tw:items-start tw:gap-3 tw:border-b tw:border-line tw:pb-4 tw:last-of-type:border-0"
        >
          <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1 tw:wrap-anywhere">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <span className="tw:font-medium">{each.name}</span>
              {each.isMain && <Badge size="small" text={t("contacts.main")} />}
            </div>
            <span className="tw:text-sm tw:text-ink-soft">
              {joined([roleLabel(each.role), each.company, each.email, each.phone && <PhoneLink phone={each.phone} />])}
            </span>
            {each.notes && <span className="tw:text-sm">{each.notes}</span>}
            <LinkLine contact={each} />
            {canEdit && (
              <Button size="sm" variant="tertiary" fitContent className="tw:mt-1" onClick={() => setAsked(each)}>
                {t("contacts.request")}
              </Button>
            )}
          </div>
          {canEdit && (
            <RowMenu
              name={each.name}
              actions={[
                { label: t("actions.edit"), onClick: () => setEdited(each) },
                !each.isMain && {
                  label: t("contacts.makeMainShort"),
                  // The draft is the whole contact with one flag turned, so the other details and
                  // the version are sent back as they are.
                  onClick: () => saveContact.start({ contactId: each.id, draft: { ...each, isMain: true } }),
                },
                each.link?.state === "active" && { label: t("links.stop"), onClick: () => stopLink.start(each) },
                { label: t("actions.remove"), variant: "danger", onClick: () => removeContact.start(each) },
              ]}
            />
          )}
        </NamedItem>
      ))}
      {canEdit && suggestedContacts.length > 0 && (
        <Callout iconName="sparkle">
          {t("contacts.suggestedTitle")}
          {suggestedContacts.map(({ source, ...person }) => (
            <div key={person.name} className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              {[person.name, roleLabel(person.role), t(`contacts.suggestedFrom.${source || "booking"}`)].join(" · ")}
              <Button
                size="xs"
                variant="tertiary"
                isLoading={saveContact.isPending}
                onClick={() => saveContact.start({ draft: { ...NOBODY, ...person } })}
              >
                {t("contacts.addSuggested")}
              </Button>
            </div>
          ))}
        </Callout>
      )}
      {edited && (
        <ContactForm
          contact={contact}
          onSave={(draft) => saveContact({ contactId: contact?.id, draft })}
          onClose={() => setEdited(undefined)}
        />
      )}
      {asked && (
        <RequestDialog {...{ eventId, eventName, advance }} contactId={asked.id} onClose={() => setAsked(undefined)} />
      )}
      {removeContact.dialog}
      {stopLink.dialog}
    </Card>
  );
}

/**
 * Contacts without a link get no line at all.
 */
function LinkLine({ contact: { link } }: { contact: AdvanceContact }) {
  const { t, formatInstant, formatInstantDay } = useAdvancingLabels();
  if (!link) return null;
  const { state, endsAt, lastOpenedAt } = link;
  // The second key is the fallback, so a state without a text of its own reads as revoked. For
  // lastOpenedAt, null and undefined differ: null says that the link hasn't been opened, while
  // undefined says nothing about opening.
  const facts = [
    t([`links.state.${state}`, "links.state.revoked"], { date: formatInstantDay(endsAt) }),
    lastOpenedAt && t("links.lastOpened", { date: formatInstant(lastOpenedAt) }),
    lastOpenedAt === null && t("links.notOpened"),
  ];
  return <span className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</span>;
}

/**
 * No contact means that a new one is being added.
 */
interface ContactFormProps {
  contact?: AdvanceContact;
  /**
   * Gets the draft without an id; whoever renders the form knows which contact it belongs to. The
   * promise is returned to the dialog's submit.
   */
  onSave: (draft: ContactDraft) => Promise<unknown>;
  onClose: () => void;
}

/**
 * Role is free text with the known labels offered as suggestions. The box for making somebody the
 * main contact is missing when they already are, so this form can't take that away from them.
 */
function ContactForm({ contact, onSave, onClose }: ContactFormProps) {
  const { t, roleLabels } = useAdvancingLabels();
  // Picks just the form's own values, so that other parts of a contact, such as the link, don't
  // end up in the draft. The id is dropped again on submit, but version has no input and still
  // travels with the draft.
  const { id, name, role, email, phone, company, notes, isMain, version } = contact ?? { ...NOBODY, id: "" };
  return (
    <FormDialog
      title={t(contact ? "contacts.editTitle" : "contacts.addTitle")}
      submitLabel={t("actions.save")}
      initialValues={{ id, name, role, email, phone, company, notes, isMain, version }}
      onSubmit={({ id: _, ...draft }) => onSave(draft)}
      onClose={onClose}
    >
      <TextField name="name" label={t("contacts.name")} required={t("contacts.errors.name")} isFirst />
      <TextField name="role" label={t("contacts.role")} hint={t("contacts.roleHint")} list="advance-contact-roles" />
      <datalist id="advance-contact-roles">
        {roleLabels.map((each) => (
          <option key={each}>{each}</option>
        ))}
      </datalist>
      <FieldRow>
        <TextField
          name="email"
          type="email"
          label={t("contacts.email")}
          hint={t("contacts.emailHint")}
          check={(text) => !isValidEmail(text.trim()) && t("contacts.errors.email")}
        />
        <TextField name="phone" type="tel" label={t("contacts.phone")} />
      </FieldRow>
      <TextField name="company" label={t("contacts.company")} />
      <TextAreaField name="notes" rows={2} label={t("contacts.notes")} />
      {!contact?.isMain && <CheckboxField name="isMain" label={t("contacts.makeMain")} />}
    </FormDialog>
  );
}
