/*
 * Lists the assistant sales channels of a brand and lets those who may manage them turn each one
 * on or off. The access hook decides whether the card exists at all. A button only asks for a
 * change, handing over the channel and the question to confirm; the hook behind it owns the
 * dialog, the pending state and the error that are rendered here.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import {
  brandChannelsQuery,
  useChannelChange,
  useSellingChannelAccess,
  type AssistantSalesChannel,
} from "@/events/selling-channels";
import { SellingChannelList, SellingChannelRow } from "@/events/SellingChannelList";
import { Button } from "@/kit/actions/Button";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Card } from "@/kit/layout/Card";

export function BrandAssistantSalesSection({ brandId, canManage }: { brandId: string; canManage: boolean }) {
  const { t } = useTranslation("aiAssistantSales");
  const { isVisible, showStaffOnlyBadge } = useSellingChannelAccess();
  // Hooks have to run before the early return below, so the query is switched off instead while
  // the card is hidden.
  const channels = useQuery({ ...brandChannelsQuery(brandId), enabled: isVisible });
  const { requestChange, pendingPlatformId, changeErrorMessage, dialog } = useChannelChange("brand", brandId);
  if (!isVisible) return null;

  function rowOf(channel: AssistantSalesChannel) {
    const { platformId, platformName: name, selling } = channel;
    // Names the change on offer, not the current state, and starts the keys of all its texts: a
    // selling channel reads brand.turnOff, brand.turnOffConfirm.title and brand.turnOffFor.
    const turn = selling ? "brand.turnOff" : "brand.turnOn";
    const question = {
      title: t(`${turn}Confirm.title`, { name }),
      message: t(`${turn}Confirm.message`, { name }),
      confirmLabel: t(turn),
      tone: selling ? ("danger" as const) : undefined,
    };
    return (
      <SellingChannelRow
        key={platformId}
        channel={channel}
        status={
          selling ? { text: t("status.selling"), variant: "success" } : { text: t("status.off"), variant: "silver" }
        }
      >
        {canManage && (
          <Button
            variant="tertiary"
            size="sm"
            aria-label={t(`${turn}For`, { name })}
            isLoading={pendingPlatformId === platformId}
            disabled={!!pendingPlatformId}
            onClick={() => requestChange({ channel, action: selling ? "turn_off" : "turn_on", question })}
          >
            {t(turn)}
          </Button>
        )}
      </SellingChannelRow>
    );
  }

  return (
    <Card
      title={t("brand.title")}
      subtitle={t("brand.intro")}
      icon="sparkle"
      aria-busy={channels.isLoading}
      rightAction={showStaffOnlyBadge && <StaffOnlyBadge />}
    >
      <SellingChannelList of={channels} canManage={canManage} changeErrorMessage={changeErrorMessage}>
        {rowOf}
      </SellingChannelList>
      {dialog}
    </Card>
  );
}
