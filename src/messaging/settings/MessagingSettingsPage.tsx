/*
 * Draws the messaging settings in one of two forms, depending on whether `useMessagingPaths` gives
 * an event. The brand's form holds the sections that can be edited; the event's form links to them
 * and to the designs. Both include a panel that appears only when the `mailchimp` slot supplies
 * content.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { useMessagingPaths, useMessagingSlots } from "../hub/design-editor-slot";
import { MessagingHubLayout } from "../hub/MessagingHubLayout";
import { useHasPreviousPages, useMessagingScope } from "../use-messaging-access";
import { PreferencesSection } from "./PreferencesSection";
import { TextNumberSection } from "./TextNumberSection";

const COLUMN = "tw:flex tw:max-w-3xl tw:flex-col tw:gap-4";

export function MessagingSettingsPage({ brandId }: { brandId: string }) {
  const { event } = useMessagingPaths(brandId);
  // Two components rather than conditions within one, so each calls just the hooks it needs.
  return event ? (
    <EventMessagingSettings brandId={brandId} event={event} />
  ) : (
    <BrandMessagingSettings brandId={brandId} />
  );
}

function BrandMessagingSettings({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging", { keyPrefix: "settings" });
  const { brandPath } = useMessagingPaths(brandId);
  const { brandName } = useMessagingScope();
  // Decides whether the card that links to the classic pages is drawn at all.
  const hasPreviousPages = useHasPreviousPages();
  return (
    <MessagingHubLayout title={t("title")} subtitle={t("subtitle")}>
      <div className={COLUMN}>
        <TextNumberSection brandId={brandId} brandName={brandName} />
        <PreferencesSection brandId={brandId} />
        <MailchimpPanel />
        {hasPreviousPages && (
          <Card title={t("classicTitle")} subtitle={t("classicDescription")}>
            <Button as={Link} to={`${brandPath}/classic`} variant="tertiary" fitContent>
              {t("classicOpen")}
            </Button>
          </Card>
        )}
      </div>
    </MessagingHubLayout>
  );
}

function EventMessagingSettings({ brandId, event }: { brandId: string; event: { name: string } }) {
  const { t } = useTranslation("messaging", { keyPrefix: "eventSettings" });
  // The settings link uses `brandPath`, because the sections are drawn by the brand's form alone;
  // the designs link stays on `basePath`.
  const { basePath, brandPath } = useMessagingPaths(brandId);
  return (
    <MessagingHubLayout title={t("title")} subtitle={t("subtitle", { event: event.name })}>
      <div className={COLUMN}>
        <Card
          title={t("brandTitle")}
          subtitle={t("brandIntro")}
          contentClassName="tw:flex tw:flex-row tw:flex-wrap tw:gap-2"
        >
          <Button as={Link} to={`${brandPath}/settings`}>
            {t("openBrandSettings")}
          </Button>
          <Button as={Link} to={`${basePath}/designs`} variant="tertiary">
            {t("openDesigns")}
          </Button>
        </Card>
        <MailchimpPanel />
      </div>
    </MessagingHubLayout>
  );
}

function MailchimpPanel() {
  const { t } = useTranslation("messaging");
  // The slot is called as a function during render, not mounted as a component. Hooks inside it
  // would count as this panel's own, so it mustn't come and go between renders. Empty content
  // draws no card, which avoids a title with nothing below.
  const content = useMessagingSlots().mailchimp?.();
  return content ? <Card title={t("settingsMailchimp.title")}>{content}</Card> : null;
}
