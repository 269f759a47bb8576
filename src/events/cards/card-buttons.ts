import type { TFunction } from "i18next";
import type { EventListItem } from "@/kernel/events/event-list-item";
import type { IconName } from "@/kit/icons/Icon";

export type EventCardButtonDescriptor = { label: string; icon?: IconName } & (
  | { component?: undefined; path: string }
  | { component: "CopyPromoterLink"; copyText: string; copySuccessMessage?: string }
  | { component: "DownloadQR"; value: string; eventId: string; userId: string }
  | { component: "DownloadScanrook" }
);

export interface EventCardButtons {
  /** The page of the event that the card leads to: "/performance". */
  redirectPath: string;
  primaryButton: EventCardButtonDescriptor;
  secondaryButton?: EventCardButtonDescriptor;
}

interface ButtonInputs {
  event: EventListItem;
  /** The user's role on the event. */
  permission: string | undefined;
  isSupport: boolean;
  isKsSupportOrDev: boolean;
  /** Works in the event's workspace, or calls its show. */
  worksInWorkspace: boolean;
  t: TFunction<"events">;
}

/** Where a card leads a user of this role, and which buttons it has for them. */
export function buildEventCardButtons(inputs: ButtonInputs): EventCardButtons {
  const { event, permission, isSupport, isKsSupportOrDev, worksInWorkspace, t } = inputs;
  const manage = (page: string): EventCardButtons => ({
    redirectPath: page,
    primaryButton: { label: t("eventCard.manage"), path: `/event/${event.id}${page}` },
  });
  const manageAndEdit: EventCardButtons = {
    ...manage("/performance"),
    secondaryButton: { label: t("eventCard.edit"), icon: "edit", path: `/event/${event.id}/details` },
  };

  if (isKsSupportOrDev) return manageAndEdit;
  if (permission === "promoter") return promoterButtons(event, t);
  if (permission === "staff") {
    const doorApp = { component: "DownloadScanrook", label: t("eventCard.downloadScanrook") } as const;
    return worksInWorkspace
      ? { ...manage("/management"), secondaryButton: doorApp }
      : { redirectPath: "/checkin", primaryButton: doorApp };
  }
  if (permission === "curator") return manage("/invitations");
  if (isSupport) return manage("/orders");
  // The event opens at the first page that they may see.
  if (permission === "agent") return manage("");
  return permission === "admin" || permission === "owner" ? manageAndEdit : manage("/performance");
}

function promoterButtons({ id, self }: EventListItem, t: TFunction<"events">): EventCardButtons {
  const link = self?.referral_link ?? "";
  return {
    redirectPath: "/checkin",
    primaryButton: {
      component: "CopyPromoterLink",
      label: t("eventCard.copyLink"),
      icon: "link",
      copyText: link,
      copySuccessMessage: t("eventCard.promoterLinkCopied"),
    },
    secondaryButton: {
      component: "DownloadQR",
      label: t("eventCard.downloadQr"),
      icon: "download",
      value: link,
      eventId: id,
      userId: self?.id ?? "",
    },
  };
}
