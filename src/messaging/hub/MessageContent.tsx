/*
 * Lays out a message for reading: an SMS as a speech bubble, another channel as subject, preheader
 * and `EmailPreview`.
 */
import { useTranslation } from "react-i18next";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import type { MessagingCampaign, MessagingTemplate } from "./messaging-records";
import { EmailPreview } from "./EmailPreview";

interface MessageContentProps {
  brandId: string;
  eventId?: string;
  message: MessagingTemplate | MessagingCampaign;
}

/** What a message says, where it can't be changed. */
export function MessageContent({ brandId, eventId, message }: MessageContentProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "editor" });
  const { channel, subject, preheader, body, smsBody, designDocument } = message;
  // `message` is one of two record types and `designId` isn't on both, so the `in` check narrows
  // the type. Without the key the preview gets undefined.
  const designId = "designId" in message ? message.designId : undefined;
  // An empty subject keeps its row and passes undefined, while an empty preheader drops its row.
  // Line breaks typed into an SMS survive through `whitespace-pre-line`.
  return (
    <Card title={t("message")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {channel === "sms" ? (
        <p className="tw:w-fit tw:max-w-md tw:rounded-card tw:rounded-bl-none tw:bg-accent-soft tw:px-3 tw:py-2 tw:wrap-anywhere tw:whitespace-pre-line">
          {smsBody}
        </p>
      ) : (
        <>
          <DefinitionList className="tw:grid-cols-1">
            <DefinitionItem label={t("email.subject")}>{subject || undefined}</DefinitionItem>
            {preheader && <DefinitionItem label={t("email.preheader")}>{preheader}</DefinitionItem>}
          </DefinitionList>
          <EmailPreview {...{ brandId, eventId, designId, designDocument, body }} />
        </>
      )}
    </Card>
  );
}
