/*
 * Asks one contact of an act to fill in chosen sections, and works in two stages. First a form
 * opens with a contact, the sections still missing, a message and a lifetime already filled in.
 * Sending it makes one request, either with an email or for a link alone. In the second case the
 * returned address is put in state, and a small window for copying it takes the form's place.
 * Until the user edits the message, it follows the chosen contact and sections.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { copyAndTell } from "@/kit/actions/copy-text";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxGroupField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { LIFETIMES, lifetimeThrough } from "@/workspace/link-lifetimes";
import type { Advance } from "../advancing";
import { useAdvancePlanLabels } from "../useAdvancePlanLabels";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { useEventNow } from "../useEventNow";
import { neededSections, openSections } from "./advance-state";
import { useAdvanceActions } from "./useAdvanceActions";

/** Stands in the message where the link goes. */
const LINK = "{portal_link}";

/**
 * The caller mounts the dialog to open it and unmounts it in onClose, so each opening starts from
 * fresh values.
 */
interface RequestDialogProps {
  eventId: string;
  eventName: string;
  advance: Advance;
  /** The main contact, unless another one is asked. */
  contactId?: string;
  onClose: () => void;
}

/** Asks an act's team to fill in some sections, by email or with a link to hand on. */
export function RequestDialog({ eventId, eventName: event, advance, contactId, onClose }: RequestDialogProps) {
  const { t, sectionLabel } = useAdvancingLabels();
  const { t: plan } = useAdvancePlanLabels();
  const { request } = useAdvanceActions(eventId, advance);
  // Keeps the date part only, the same shape as the dates it is compared with below.
  const today = useEventNow().slice(0, 10);
  // Unset while the form is shown. Once it holds an address, the copy window is rendered instead.
  const [link, setLink] = useState<string>();
  const { performerName: performer, participantKind, collaborators, dueDate, performanceAt } = advance;
  // All sections that can be ticked, which is more than those ticked at the start: payment can be
  // among them, and ticking it brings up a warning.
  const sections = neededSections(advance);
  // An id that isn't among the needed sections gives an empty label rather than an error.
  const labelOf = (id: string) => {
    const section = sections.find((each) => each.id === id);
    return section ? sectionLabel(section, participantKind) : "";
  };
  // A given contactId decides alone, otherwise the main contact does. If neither is found, the
  // first in the list is taken. With no contacts at all this is undefined, which disables both
  // ways of sending.
  const first = collaborators.find(({ id, isMain }) => (contactId ? id === contactId : isMain)) ?? collaborators[0];
  // What the team gives isn't open to them unless somebody says so.
  const open = openSections(advance).filter(({ sectionKey }) => sectionKey !== "payment");
  // What they have completed isn't asked for again while something else is missing.
  const missing = open.filter(({ status, contactComplete }) => status !== "received" || !contactComplete);
  // With three open sections of which two are received and marked complete, only the third is
  // ticked. If all three are, all three are ticked, so that the form doesn't start with nothing
  // chosen.
  const asked = missing.length ? missing : open;
  // Filtering the full list keeps its order. The comparison is by identity, so asked has to hold
  // the very same section objects as sections.
  const sectionIds = sections.filter((section) => asked.includes(section)).map(({ id }) => id);
  // Must give the same text for the same name and ids, because the change handlers below compare
  // against it to learn whether the user has edited the message. The link's place is filled with
  // the placeholder itself, so it survives into the editable text.
  const messageFor = (name = "", ids = sectionIds) =>
    t("request.defaultMessage", {
      name,
      performer,
      event,
      sections: ids.map((id) => `• ${labelOf(id)}`).join("\n"),
      link: LINK,
    });

  // Stays below the hooks, which have to run in the same order on every render.
  if (link)
    return (
      <BaseModal
        isOpen
        title={t("request.title", { performer })}
        onClose={onClose}
        actions={
          <>
            <Button variant="tertiary" onClick={onClose}>
              {t("actions.done")}
            </Button>
            <Button onClick={() => void copyAndTell(link, t("toasts.linkCopied"))}>{t("actions.copyLink")}</Button>
          </>
        }
      >
        <p className="tw:mt-0">{t("request.linkReady")}</p>
        <Clipboard text={link} label={link} />
      </BaseModal>
    );

  // The lifetime is reckoned to the day of the performance, or to the due date when there is none.
  // Validation wants a contact with an email address only when an email is to be sent; a link can
  // be made for somebody without one.
  return (
    <FormDialog
      size="lg"
      title={t("request.title", { performer })}
      submitLabel={t("request.send")}
      draftName={false}
      initialValues={{
        contactId: first?.id ?? "",
        sectionIds,
        subject: t("request.defaultSubject", { performer, event }),
        message: messageFor(first?.name),
        // Trains and guests still change after the answers were due.
        days: lifetimeThrough(performanceAt.slice(0, 10) || (dueDate ?? ""), today, 14),
      }}
      isSubmitDisabled={!first}
      onSubmit={async (values, { intent, keepEditing }) => {
        const contact = collaborators.find(({ id }) => id === values.contactId)!;
        // Set by the second button, which submits the same form with this intent.
        const isLink = intent === "link";
        const { subject } = values;
        // Who writes a message of their own easily loses the link, and nobody could answer.
        const message = values.message.includes(LINK) ? values.message : `${values.message}\n\n${LINK}`;
        // Leaving email undefined asks for the link alone. If the request fails, the await throws
        // and nothing below it runs.
        const url = await request({
          contact,
          sectionIds: values.sectionIds,
          expiresInDays: Number(values.days),
          email: isLink ? undefined : { subject, message },
        });
        if (!isLink) return;
        // The address lives in this component's state, so the dialog must stay mounted for the
        // copy window to appear.
        keepEditing();
        setLink(url);
      }}
      validate={(values, intent) => ({
        contactId:
          intent !== "link" &&
          !collaborators.find(({ id }) => id === values.contactId)?.email &&
          t("request.noContacts"),
      })}
      onClose={onClose}
      actions={(form) => (
        <Button variant="tertiary" disabled={!first || form.isSubmitting} onClick={() => form.submit("link")}>
          {t("request.copyInstead")}
        </Button>
      )}
    >
      {({ values, set }) => (
        <>
          <EventOffNotice />
          {!first && <Callout iconName="warning">{t("request.noContacts")}</Callout>}
          <SelectField
            name="contactId"
            label={t("request.to")}
            placeholder={t("request.chooseContact")}
            options={collaborators.map(({ id, name, email }) => ({
              value: id,
              label: `${name} (${email || t("request.noEmail")})`,
            }))}
            onChange={(id) => {
              // Here values still holds the former contact. If the message is exactly what was
              // generated for Ana, choosing Ben rewrites it for Ben; if a single word was changed,
              // it is left alone.
              const contact = collaborators.find((each) => each.id === id);
              const before = collaborators.find((each) => each.id === values.contactId);
              if (values.message === messageFor(before?.name, values.sectionIds))
                set("message", messageFor(contact?.name, values.sectionIds));
            }}
          />
          <CheckboxGroupField
            name="sectionIds"
            isInline
            label={t("request.sections")}
            hint={t("request.sectionsHint")}
            required={plan("errors.codes.sections_required")}
            options={sections.map(({ id }) => ({ value: id, label: labelOf(id) }))}
            onChange={(ids) => {
              // The same test as for the contact: the old ids tell whether the message is
              // untouched, and the new ids go into the rewritten one.
              const name = collaborators.find((each) => each.id === values.contactId)?.name;
              if (values.message === messageFor(name, values.sectionIds)) set("message", messageFor(name, ids));
            }}
          />
          {sections.some(({ id, sectionKey }) => sectionKey === "payment" && values.sectionIds.includes(id)) && (
            <Callout iconName="warning">{t("request.paymentShared")}</Callout>
          )}
          <TextField name="subject" label={t("request.subject")} required />
          <TextAreaField
            name="message"
            rows={10}
            label={t("request.message")}
            hint={t("request.messageHint")}
            required
          />
          <SelectField
            name="days"
            label={t("request.expires")}
            options={LIFETIMES.map((value) => ({ value, label: t("request.expiresInDays", { count: value }) }))}
          />
        </>
      )}
    </FormDialog>
  );
}
