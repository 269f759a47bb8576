/*
 * Frames the proposal list in a card with an introduction, a note for people who can't move money,
 * and settings that fold out. Given an `eventId`, it leaves out the settings button and the
 * walkthrough and has ProposalList show that event's proposals.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { financeHelpWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { FinanceHelpSettings } from "./FinanceHelpSettings";
import { ProposalList } from "./ProposalList";

const { anchors } = financeHelpWalkthrough;

/** What the assistant has prepared for the brand, or for one of its events. */
export function FinanceHelpPanel({ brandId, eventId }: { brandId: string; eventId?: string }) {
  const { t } = useTranslation("vaultOrin");
  // Decides on the note alone. The proposals are listed either way, and each card works out which
  // actions it offers.
  const canAcceptMoney = useMay("brand.moveMoney");
  // Only the settings button changes this, so with an `eventId` the settings stay closed.
  const [showsSettings, setShowsSettings] = useState(false);
  // Ties the button to the section it opens. The section stays in the page while hidden, so
  // `aria-controls` has an element to point at, but its content is mounted only when shown, and
  // the settings aren't read by it before then.
  const settingsId = useId();
  // The page's own tour goes first, so this one is met on a later visit.
  useWalkthrough(financeHelpWalkthrough, { enabled: !eventId, skipIfActive: true, delayMs: 1000 });
  return (
    <Card
      title={t("panel.title")}
      data-walkthrough={anchors.panel}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        !eventId && (
          <Button
            size="sm"
            variant="tertiary"
            startIcon={<Icon name="settings" />}
            aria-controls={settingsId}
            aria-expanded={showsSettings}
            data-walkthrough={anchors.settings}
            onClick={() => setShowsSettings(!showsSettings)}
          >
            {t(showsSettings ? "panel.hideSettings" : "panel.settings")}
          </Button>
        )
      }
    >
      <p className="tw:text-sm tw:text-ink-soft">
        {t("panel.intro")}
        <strong className="tw:block tw:text-ink">{t("panel.reassurance")}</strong>
      </p>
      {!canAcceptMoney && <Callout iconName="info">{t("panel.viewOnlyNote")}</Callout>}
      <section id={settingsId} hidden={!showsSettings} className="tw:border-y tw:border-line tw:py-4">
        <h3 className="tw:mb-2 tw:text-sm tw:font-semibold">{t("settings.title")}</h3>
        {showsSettings && <FinanceHelpSettings brandId={brandId} />}
      </section>
      <ProposalList brandId={brandId} eventId={eventId} />
    </Card>
  );
}
