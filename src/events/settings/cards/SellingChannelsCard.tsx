/*
 * Shows the channels that can sell one event, and lets people with the right pause or resume them.
 * Each channel becomes one of two rows by `brandSelling`: one that is off for the whole brand, or
 * one with a switch for this event. A click passes the channel, action and question to
 * `useChannelChange`, whose dialog and error are rendered here.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useMayInBrand } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { Card } from "@/kit/layout/Card";
import {
  eventChannelsQuery,
  useChannelChange,
  useSellingChannelAccess,
  type SellingChannel,
} from "../../selling-channels";
import { SellingChannelList, SellingChannelRow } from "../../SellingChannelList";

interface SellingChannelsCardProps {
  eventId: string;
  brandId: string;
  /**
   * Governs the pause and resume buttons; the link to the brand's payments depends on
   * `brand.manage` instead.
   */
  canManage: boolean;
}

export function SellingChannelsCard({ eventId, brandId, canManage }: SellingChannelsCardProps) {
  const { t } = useTranslation("aiAssistantSales");
  const { isVisible, showStaffOnlyBadge } = useSellingChannelAccess();
  const managesBrand = useMayInBrand(brandId, "brand.manage");
  // Nothing is fetched for those who can't see the card. The hooks must stay above the early
  // return, as React needs them in the same order on each render.
  const channels = useQuery({ ...eventChannelsQuery(eventId, brandId), enabled: isVisible });
  const { requestChange, pendingPlatformId, changeErrorMessage, dialog } = useChannelChange("event", eventId);
  if (!isVisible) return null;

  const offRow = (channel: SellingChannel) => (
    <SellingChannelRow
      key={channel.platformId}
      channel={channel}
      status={{ text: t("status.offForBrand"), variant: "silver" }}
      note={t("event.offForBrandNote")}
    >
      {managesBrand && (
        <Button as={Link} to={`/brand/${brandId}/payments`} variant="tertiary" size="sm">
          {t("event.openBrandPayments")}
        </Button>
      )}
    </SellingChannelRow>
  );

  // The action is the opposite of the present state and also selects the texts: a paused channel
  // reads `event.resumeConfirm.title`, a selling one `event.pauseConfirm.title`. Only pausing is
  // marked as dangerous.
  function sellingRow(channel: SellingChannel) {
    const { platformId, platformName: name, paused } = channel;
    const action = paused ? "resume" : "pause";
    const question = {
      title: t(`event.${action}Confirm.title`, { name }),
      message: t(`event.${action}Confirm.message`, { name }),
      confirmLabel: t(`event.${action}`),
      tone: paused ? undefined : ("danger" as const),
    };
    // One change at a time: a pending one disables the button in each of these rows, while the
    // loading state shows only on the row it belongs to.
    return (
      <SellingChannelRow
        key={platformId}
        channel={channel}
        status={
          paused
            ? { text: t("status.pausedForEvent"), variant: "pending" }
            : { text: t("status.selling"), variant: "success" }
        }
      >
        {canManage && (
          <Button
            variant={paused ? "primary" : "tertiary"}
            size="sm"
            aria-label={t(`event.${action}For`, { name })}
            isLoading={pendingPlatformId === platformId}
            disabled={!!pendingPlatformId}
            onClick={() => requestChange({ channel, action, question })}
          >
            {t(`event.${action}`)}
          </Button>
        )}
      </SellingChannelRow>
    );
  }

  return (
    <Card
      title={t("event.title")}
      subtitle={t("event.intro")}
      icon="sparkle"
      rightAction={showStaffOnlyBadge && <StaffOnlyBadge />}
    >
      <SellingChannelList of={channels} canManage={canManage} changeErrorMessage={changeErrorMessage}>
        {(channel) => (channel.brandSelling ? sellingRow(channel) : offRow(channel))}
      </SellingChannelList>
      {dialog}
    </Card>
  );
}
