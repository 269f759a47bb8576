/*
 * Lays out a campaign for reading only: a card with its audience, event, channel and purpose, and
 * below it the message content. Both parts are drawn from the same `campaign` record, so
 * addressing and text shown belong to one version of it. No state is held and nothing is written
 * back.
 */
import { useTranslation } from "react-i18next";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { audienceLabelOf } from "../../audience-rules";
import { ChosenAudience } from "../../classic/ChosenAudience";
import type { MessagingCampaign } from "../messaging-records";
import { MessageContent } from "../MessageContent";
import { useEventScope } from "../useEventScope";

/** A message that has left the drafts: whom it is for, and what it says. */
export function MessageFacts({ brandId, campaign }: { brandId: string; campaign: MessagingCampaign }) {
  const { t } = useTranslation("messaging");
  const scopeOf = useEventScope();
  // `channel` and `purpose` become the last part of translation keys below, so "sms" reads
  // `channel.sms`. A new value of either needs its own text under both prefixes used here.
  const { eventId, event, channel, purpose, audience } = campaign;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <Card title={t("editor.about")}>
        <DefinitionList>
          <DefinitionItem label={t("editor.audience.title")}>
            <ChosenAudience
              eventId={eventId}
              label={audienceLabelOf(t, campaign)}
              ticketIds={audience.ticketTypeIds}
              addOnIds={audience.addOnIds}
              emails={audience.emails}
            />
          </DefinitionItem>
          <DefinitionItem label={t("editor.event.label")}>{scopeOf(event)}</DefinitionItem>
          <DefinitionItem label={t("editor.channel.label")}>{t(`channel.${channel}`)}</DefinitionItem>
          <DefinitionItem label={t("editor.purpose.label")}>{t(`purpose.${purpose}`)}</DefinitionItem>
        </DefinitionList>
      </Card>
      <MessageContent brandId={brandId} eventId={eventId} message={campaign} />
    </div>
  );
}
