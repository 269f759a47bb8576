/*
 * Edits the draft of a message: its name, event, channel, purpose, audience and content. The
 * values live in the surrounding form, which this component reads through `useForm` and changes
 * with `patch`, or with `put` when a template fills it. A change of channel or purpose passes the
 * audience through `keptAudience`, and a change of event empties the ticket types and add-ons. A
 * picked template can replace content, purpose and audience together, and `isMadeNews` remembers
 * whether the marketing purpose came from such a template.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useReadyText } from "@/kernel/form/useReadyText";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { AudienceEditor } from "../../audience/AudienceEditor";
import { askedForTickets, audienceOf, defaultAudienceFor } from "../../audience-rules";
import { SmsBodyField } from "../content-fields";
import { EmailEditor } from "../EmailEditor";
import type { Channel, MessagingTemplate, Purpose } from "../messaging-records";
import { useKeptAudience } from "../../audience/useKeptAudience";
import {
  contentOfTemplate,
  groupOfTemplate,
  isWritten,
  OWN_GROUPS,
  purposeOfTemplate,
} from "../templates/template-rules";
import { TemplatePickerDialog } from "../templates/TemplatePickerDialog";
import type { CampaignDraft } from "./campaign-draft";
import { focusOrin } from "./OrinPanel";

const FIELDS = "tw:flex tw:flex-col tw:gap-4";

interface MessageFieldsProps {
  brandId: string;
  savedBody: string;
}

export function MessageFields({ brandId, savedBody }: MessageFieldsProps) {
  const { t } = useTranslation("messaging");
  const { values, patch } = useForm<CampaignDraft>();
  // `undo` is an element ready to render; it stands beside the template button, since `put` is
  // what a template fills the form with.
  const { put, undo } = useReadyText<CampaignDraft>();
  const [isPicking, setPicking] = useState(false);
  /** Whether a template has made it news, which the next one may take back. */
  const [isMadeNews, setMadeNews] = useState(false);
  const { eventId, channel, purpose, audience } = values;
  const keptAudience = useKeptAudience(eventId);
  // `values` still holds the state of the last render when a select reports its change, so the new
  // channel or purpose has to be laid over it. Without `changes`, the audience would be fitted to
  // the old choice. Only the audience is patched here.
  const fitting = (changes: Partial<CampaignDraft>) =>
    patch({ audience: keptAudience({ ...values, ...changes }, audience) });
  // Spread into both the text and the email editor, so the two get the same view of whether an
  // event is chosen.
  const content = { hasEvent: !!eventId, isDraft: true };

  /**
   * Its group takes the place of one that the message began with or another template brought, and of no other. News stays
   * news for a group that the user chose, too.
   */
  function fillFrom(template: MessagingTemplate) {
    // A template that names no purpose leaves the message's own in place.
    const next = purposeOfTemplate(template) ?? purpose;
    // The group type that a message of this channel and purpose starts with, which depends on
    // whether it has an event.
    const usualOf = (kind: Purpose, hasEvent: boolean) => defaultAudienceFor({ channel, purpose: kind, hasEvent }).type;
    // News to subscribers doesn't go to everybody with a ticket.
    const group = groupOfTemplate(template, eventId) ?? (next !== purpose && usualOf(next, !!eventId));
    // Both defaults of the present purpose count, with and without an event, so a group that was
    // set before the event was picked or cleared is still replaceable. Anything outside these and
    // `OWN_GROUPS` is taken as the user's choice.
    const isFree = [usualOf(purpose, true), usualOf(purpose, false), ...OWN_GROUPS].includes(audience.type);
    // A replaceable group gives way to the template's, or to the usual one of the new purpose;
    // with neither, nothing changes. A group the user chose stays, fitted by `keptAudience`, and
    // only the purpose may move. For example, a marketing template turns a service message into
    // marketing and sets `isMadeNews`, so a service template picked next turns it back. Had the
    // user chosen marketing by hand, that second template would leave it.
    const addressing = isFree
      ? group && { purpose: next, audience: audienceOf(group) }
      : (next === "marketing" || isMadeNews) && {
          purpose: next,
          audience: keptAudience({ channel, purpose: next }, audience),
        };
    if (next !== purpose) setMadeNews(next === "marketing");
    // Spreading `false` or `undefined` adds no keys, so without `addressing` only the template's
    // content is put.
    put({ ...contentOfTemplate(template), ...addressing });
  }

  // The event hint says "required" for just one combination: a service text message with no event.
  // The purpose hint switches to "asked" for marketing to an audience that was asked for by
  // tickets. Both the header button and the email editor open the same template dialog, which is
  // mounted only while `isPicking` is true.
  return (
    <div className={FIELDS}>
      <Card title={t("editor.about")} contentClassName={FIELDS}>
        <FieldRow>
          <TextField name="name" label={t("editor.name")} hint={t("editor.nameHint")} maxLength={255} />
          <EventField
            name="eventId"
            label={t("editor.event.label")}
            hint={t(
              channel === "sms" && purpose === "service" && !eventId ? "editor.event.required" : "editor.event.hint",
            )}
            placeholder={t("editor.event.none")}
            brandId={brandId}
            isClearable
            // Ticket types and add-ons are one event's.
            onChange={() => patch({ audience: { ...audience, ticketTypeIds: [], addOnIds: [] } })}
          />
          <SelectField
            name="channel"
            label={t("editor.channel.label")}
            options={["email", "sms"].map((value) => ({ value, label: t(`channel.${value}`) }))}
            onChange={(next) => fitting({ channel: next as Channel })}
          />
          <SelectField
            name="purpose"
            label={t("editor.purpose.label")}
            hint={t(`editor.purpose.hint.${purpose === "marketing" && askedForTickets(audience) ? "asked" : purpose}`)}
            options={["service", "marketing"].map((value) => ({ value, label: t(`purpose.${value}`) }))}
            onChange={(next) => {
              // A purpose chosen by hand is the user's own, so the next template must not take it
              // back as if a template had brought it.
              setMadeNews(false);
              fitting({ purpose: next as Purpose });
            }}
          />
        </FieldRow>
      </Card>
      <Card title={t("editor.audience.title")} contentClassName={FIELDS} data-walkthrough="messaging-composer-audience">
        <AudienceEditor {...{ brandId, eventId, channel, purpose }} />
      </Card>
      <Card
        title={t("editor.message")}
        contentClassName={FIELDS}
        rightAction={
          <div className="tw:flex tw:gap-2">
            {undo}
            <Button variant="tertiary" size="sm" onClick={() => setPicking(true)}>
              {t("builder.useTemplate")}
            </Button>
          </div>
        }
      >
        {channel === "sms" ? (
          <SmsBodyField {...content} />
        ) : (
          <EmailEditor
            {...content}
            {...{ brandId, eventId, purpose, savedBody }}
            onStartFromTemplate={() => setPicking(true)}
            onAskOrin={focusOrin}
          />
        )}
      </Card>
      {isPicking && (
        <TemplatePickerDialog
          {...{ brandId, eventId, channel }}
          isReplacing={isWritten(values)}
          onPick={fillFrom}
          onClose={() => setPicking(false)}
        />
      )}
    </div>
  );
}
