import { useQuery } from "@tanstack/react-query";
import { Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { whenWanted } from "@/kernel/when-wanted";
import { administeredBrandsQuery } from "@/kernel/brands/brand-service";
import { PIN_EVENT } from "@/kernel/events/event-actions";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useCurrentRoute } from "@/kernel/frame/route";
import { getRouteConfig, getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { isStaffUser, Roles } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import type { MenuItem } from "@/kit/actions/CustomContextMenu";
import { usePublishFlow } from "./publish/usePublishFlow";
import { refreshRecentEvents } from "./recent-events";
import { buildEventCardButtons, type EventCardButtons } from "./cards/card-buttons";
import { buildEventCardMenuItems } from "./cards/card-menu";
import { DeleteEventDialog } from "./cards/DeleteEventDialog";

const DuplicateEventDialog = whenWanted(
  async () => (await import("./cards/DuplicateEventDialog")).DuplicateEventDialog,
);

/** What the signed-in user can do with one event from a list. */
export interface EventCardOffer {
  /** Where the card leads; who only works at the door has no pages. */
  path: string | undefined;
  /** The brand's name leads to its details, for those who may open them. */
  isBrandLinked: boolean;
  readsFigures: boolean;
  buttons: EventCardButtons;
  menuItems: MenuItem[];
  hideDeleteButton: boolean;
  isPinning: boolean;
  togglePin: () => void;
}

export type OfferFor = (event: EventListItem) => EventCardOffer;

interface EventActionsOptions {
  isHomepage?: boolean;
  /** An event was changed or deleted: for a list that isn't the store's, which follows by itself. */
  onChanged?: () => unknown;
}

/** The actions of the event cards, with their dialogs: the screen places `dialogs` once. */
export function useEventActions({ isHomepage = false, onChanged }: EventActionsOptions = {}) {
  const { t } = useTranslation("events");
  const navigate = useNavigate();
  const user = useAppSelector((state) => state.auth.user);
  const isVlDomain = useAppSelector((state) => state.shared.isVlDomain);
  const { appearance } = getRouteConfig(useCurrentRoute()?.path);
  const { data: brandRoles } = useQuery(administeredBrandsQuery);
  const publishing = usePublishFlow({
    onChanged() {
      refreshRecentEvents();
      onChanged?.();
    },
  });
  const [asked, setAsked] = useState<{ to: "duplicate" | "delete"; event: EventListItem } | null>(null);
  const [pinLoadingId, setPinLoadingId] = useState<string>();

  async function togglePin({ id, pinned }: EventListItem) {
    if (pinLoadingId === id) return;
    setPinLoadingId(id);
    // The action itself shows a refusal, and takes the star back.
    await PIN_EVENT(id, pinned).then(onChanged, () => {});
    setPinLoadingId((now) => (now === id ? undefined : now));
  }

  const offerFor: OfferFor = (event) => {
    const role = event.self?.role;
    const isAdminOrOwner = role === "admin" || role === "owner";
    const hideDeleteButton = !!appearance?.hideDeleteButton || role === "promoter" || role === "staff";
    const isSupport = Roles.is_partial_support(role) || Roles.is_customer_support(role);
    const buttons = buildEventCardButtons({
      event,
      permission: role,
      isSupport,
      isKsSupportOrDev: Roles.is_ks_support_or_dev(user?.ksRole),
      // Only where the event says so: everybody at the door would be led there otherwise.
      worksInWorkspace: !!(event.self?.workspaceRole || event.self?.isShowCaller),
      t,
    });
    const menuItems = buildEventCardMenuItems({
      event,
      isAdminOrOwner,
      isKsSupport: Roles.is_ks_support(user?.ksRole),
      isKsSupportAdminOrClientAdmin: Roles.is_ks_support_admin_or_client_admin(user?.ksRole),
      isBrandOwnerAdmin: !isHomepage && !!brandRoles?.includes(event.owner.id),
      isVlDomain,
      // A partner's domain has to ask for it; the product's own have no configuration that could.
      enableEventDuplicate: !!(appearance?.enableEventDuplicate ?? !getWhiteLabelConfig()["*"]),
      loading: publishing.isChanging(event.id),
      userId: user?.id,
      onOpenPublishModal: publishing.openPublishDialog,
      onOpenScheduleModal: publishing.openScheduleDialog,
      onUnpublish: () => publishing.handlePublish(event, false),
      onDuplicate: () => setAsked({ to: "duplicate", event }),
      onDelete: () => setAsked({ to: "delete", event }),
      onDownloadMarketingAssets:
        isHomepage && !hideDeleteButton && !isSupport
          ? () => void navigate(`/event/${event.id}/marketing-assets/download`)
          : undefined,
      t,
    });
    return {
      path:
        buttons.primaryButton.component === "DownloadScanrook"
          ? undefined
          : `/event/${event.id}${buttons.redirectPath}`,
      isBrandLinked: isStaffUser(user) || (brandRoles?.includes(event.owner.id) ?? isAdminOrOwner),
      readsFigures: buttons.redirectPath === "/performance",
      buttons,
      menuItems: menuItems.filter(({ key }) => key !== "delete" || !hideDeleteButton),
      hideDeleteButton,
      isPinning: pinLoadingId === event.id,
      togglePin: () => void togglePin(event),
    };
  };

  const close = () => setAsked(null);
  const dialogs = (
    <>
      {publishing.dialogs}
      {asked?.to === "duplicate" && <DuplicateEventDialog event={asked.event} onClose={close} />}
      <Suspense>
        {asked?.to === "delete" && <DeleteEventDialog event={asked.event} onChanged={onChanged} onClose={close} />}
      </Suspense>
    </>
  );
  return { offerFor, dialogs };
}
