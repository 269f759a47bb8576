/*
 * Shows the emails sent for the open brand, with a button that opens the form for a new one. The
 * list comes from the mailouts query, and LoadState chooses between the table and the empty state.
 * A Mailchimp card follows when its hook returns something to show.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { mailoutsQuery } from "./history/mailout";
import { SentEmailsTable } from "./history/SentMessagesTable";
import { useMailchimpSection } from "./useMailchimpSection";

/**
 * The dynamic import keeps the composer's code out of this module's own imports, and picks the
 * named export out of the loaded module.
 */
const EmailToTicketHolders = whenWanted(
  async () => (await import("./email/EmailToTicketHolders")).EmailToTicketHolders,
);

export function BrandMessaging() {
  const { t } = useTranslation("brands", { keyPrefix: "messaging" });
  // A second translator, since the link to the templates takes its label from another namespace.
  const { t: marketing } = useTranslation("marketing");
  const brand = useOpenBrand();
  const sent = useQuery(mailoutsQuery({ type: "brand", id: brand.id }, "mailouts"));
  const mailchimp = useMailchimpSection({ brand });
  // The composer is mounted only while this is true, so closing it unmounts it and drops the state
  // it holds itself.
  const [isComposing, setComposing] = useState(false);
  return (
    <DashboardSectionShell
      title={t("title")}
      actions={<Button onClick={() => setComposing(true)}>{t("sendEmailTitle")}</Button>}
      secondaryActions={[
        { label: marketing("emailTemplates.title"), to: `/brand/${brand.id}/email-templates/classic` },
      ]}
    >
      <Card title={t("emailMessagingTitle")}>
        <LoadState
          of={sent}
          empty={
            <EmptyState iconName="messaging" title={t("noEmailsSentTitle")} description={t("noEmailsSentMessage")} />
          }
        >
          {(mailouts) => <SentEmailsTable mailouts={mailouts} label={t("emailMessagingTitle")} />}
        </LoadState>
      </Card>
      {mailchimp && <Card title={t("mailchimpTitle")}>{mailchimp}</Card>}
      {isComposing && <EmailToTicketHolders brand={brand} onClose={() => setComposing(false)} />}
    </DashboardSectionShell>
  );
}
