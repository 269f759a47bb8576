/*
 * Turns card buttons and the user's rights into menu entries. buttonEntries gives a button's
 * action as entries, which buildQuickMenuItems puts before the standard menu for cards that keep
 * everything there. buildEventCardMenuItems makes a menu from the event's state and the flags it
 * is given; changes to the event are left to the handlers passed in, while opening pages, copying
 * links and saving QR codes are started here. Entry keys matter: "copy-link" and "download-qr" are
 * matched against SAME_AS_BUTTON.
 */
import type { TFunction } from "i18next";
import { buildPublicEventUrl } from "@/kernel/events/event";
import { appConfig } from "@/kernel/config";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { isEventCancelled } from "@/kernel/events/event-time";
import { copyAndTell } from "@/kit/actions/copy-text";
import type { MenuItem } from "@/kit/actions/CustomContextMenu";
import { downloadQrCode } from "@/kit/actions/download-canvas";
import { showToast } from "@/kit/popups/toast";
import type { EventCardButtonDescriptor, EventCardButtons } from "./card-buttons";

type T = TFunction<"events">;
type Handler = (event: EventListItem) => void;

/**
 * noopener and noreferrer keep the new page from reaching this window and from learning where the
 * user came from.
 */
const openPage = (address: string) => void window.open(address, "_blank", "noopener,noreferrer");

async function copyPromoterLink(t: T, link: string, success = t("eventCard.copiedToClipboard")): Promise<void> {
  await copyAndTell(link, success, t("eventCard.copyFailed"));
}

/**
 * The canvas is named after event and user, or ends in "menu" when there's no user id. The file
 * name takes the time in milliseconds, so later downloads get other names.
 */
const downloadPromoterQr = (t: T, value: string, eventId: string, userId: string | undefined) =>
  void downloadQrCode({
    value,
    canvasId: `promoter-qr-code-${eventId}-${userId || "menu"}`,
    fileName: `promoter-qr-code-${Date.now()}.png`,
    onSuccess: () => showToast(t("eventCard.qrDownloaded")),
    onError: () => showToast(t("eventCard.qrDownloadError"), "error"),
  });

/** What a button does, as entries of a menu; the door app's has one for each store. */
export function buttonEntries(
  key: string,
  button: EventCardButtonDescriptor,
  t: T,
  open: (path: string) => void,
): (MenuItem & { onClick: () => void })[] {
  // An array even for a single entry, so callers can treat all buttons alike; a button without an
  // icon gets "stats".
  const entry = (onClick: () => void) => [{ key, label: button.label, startIcon: button.icon ?? "stats", onClick }];
  const store = (name: string, label: string, address: string) =>
    ({ key: `${key}-${name}`, label, startIcon: "devices", onClick: () => openPage(address) }) as const;
  // There is no default, so a new component in EventCardButtonDescriptor needs a case here.
  switch (button.component) {
    case undefined:
      return entry(() => open(button.path));
    case "CopyPromoterLink":
      return entry(() => void copyPromoterLink(t, button.copyText, button.copySuccessMessage));
    case "DownloadQR":
      return entry(() => downloadPromoterQr(t, button.value, button.eventId, button.userId));
    case "DownloadScanrook":
      return [
        store("ios", t("eventCard.iosAppStore"), appConfig.DOOR_APP_STORE_URL),
        store("android", t("eventCard.googlePlayStore"), appConfig.DOOR_APP_GOOGLE_PLAY_URL),
      ];
  }
}

/** The entries of the standard menu that do what a button does. */
const SAME_AS_BUTTON: Record<string, EventCardButtonDescriptor["component"]> = {
  "copy-link": "CopyPromoterLink",
  "download-qr": "DownloadQR",
};

/** For the cards that keep everything in their menu: their buttons, then what else the standard menu has. */
export function buildQuickMenuItems(
  { primaryButton, secondaryButton }: EventCardButtons,
  standard: readonly MenuItem[],
  t: T,
  open: (path: string) => void,
): MenuItem[] {
  // Page buttons have no component and add nothing, so undefined is never in the list. That
  // matters in the filter below: keys missing from SAME_AS_BUTTON look up undefined and so stay.
  // For a promoter the list is CopyPromoterLink and DownloadQR, and both matching standard entries
  // drop out.
  const components = [primaryButton, secondaryButton].flatMap((button) => button?.component ?? []);
  return [
    ...buttonEntries("quick-primary", primaryButton, t, open),
    ...(secondaryButton ? buttonEntries("quick-secondary", secondaryButton, t, open) : []),
    ...standard.filter(({ key }) => !components.some((component) => component === SAME_AS_BUTTON[key])),
  ];
}

export interface MenuInputs {
  event: EventListItem;
  isAdminOrOwner: boolean;
  isKsSupport: boolean;
  isKsSupportAdminOrClientAdmin: boolean;
  isBrandOwnerAdmin: boolean;
  isVlDomain: boolean;
  enableEventDuplicate: boolean;
  /** The event's status is being changed. */
  loading: boolean;
  /**
   * Used only in the name of the QR code's canvas.
   */
  userId?: string;
  onOpenPublishModal: Handler;
  onOpenScheduleModal: Handler;
  onUnpublish: Handler;
  onDuplicate: Handler;
  onDelete: Handler;
  onDownloadMarketingAssets?: Handler;
  t: T;
}

export function buildEventCardMenuItems({ event, t, loading, ...given }: MenuInputs): MenuItem[] {
  const isPublished = event.status === "published";
  const isScheduled = !!event.scheduledAt;
  const link = event.self?.referral_link;
  const mayPublish = given.isAdminOrOwner || given.isKsSupportAdminOrClientAdmin;
  const mayPreview = given.isAdminOrOwner || given.isKsSupport;
  // isKsSupport is enough by itself; isBrandOwnerAdmin counts only where isVlDomain isn't set. The
  // entry also needs enableEventDuplicate and an event without isPlxEvent.
  const mayDuplicate = given.isKsSupport || (given.isBrandOwnerAdmin && !given.isVlDomain);

  // Entries whose conditions fail leave a falsy value in their place, which the filter at the end
  // removes, so the order here is the order of the menu.
  const items: (MenuItem | false | "" | undefined)[] = [
    isPublished && {
      key: "view",
      label: t("eventCard.viewEventPage"),
      startIcon: "eye",
      onClick: () => openPage(buildPublicEventUrl(event, "event", true)),
    },
    !isPublished &&
      mayPreview &&
      event.previewKey && {
        key: "preview",
        label: t("eventCard.previewEventPage"),
        startIcon: "eye",
        onClick: () => openPage(buildPublicEventUrl(event, "event", false, event.previewKey)),
      },
    !isPublished &&
      !isEventCancelled(event) &&
      mayPublish && {
        key: "publish",
        label: t(isScheduled ? "eventCard.scheduled" : "eventCard.publish"),
        startIcon: isScheduled ? "clock-2" : "publish",
        disabled: loading || (!isScheduled && !!event.flagDraft),
        tooltip: !loading && t("eventCard.finishDraftFirst"),
        // A scheduled event goes to the schedule handler instead, and isn't held back by flagDraft
        // as an unscheduled one is.
        onClick: () => (isScheduled ? given.onOpenScheduleModal : given.onOpenPublishModal)(event),
      },
    link && {
      key: "copy-link",
      label: t("eventCard.copyPromoterLink"),
      startIcon: "link",
      onClick: () => void copyPromoterLink(t, link, t("eventCard.promoterLinkCopied")),
    },
    link && {
      key: "download-qr",
      label: t("eventCard.downloadQrCode"),
      startIcon: "download",
      onClick: () => downloadPromoterQr(t, link, event.id, given.userId),
    },
    given.onDownloadMarketingAssets && {
      key: "download-marketing-assets",
      label: t("eventCard.downloadMarketingAssets"),
      startIcon: "promotions",
      onClick: () => given.onDownloadMarketingAssets?.(event),
    },
    mayDuplicate &&
      given.enableEventDuplicate &&
      !event.isPlxEvent && {
        key: "duplicate",
        label: t("eventCard.duplicateEvent"),
        startIcon: "copy",
        disabled: loading,
        onClick: () => given.onDuplicate(event),
      },
    isPublished &&
      mayPublish && {
        key: "unpublish",
        label: t("eventCard.unpublishEvent"),
        startIcon: "ban",
        disabled: loading,
        onClick: () => given.onUnpublish(event),
      },
    {
      key: "delete",
      label: t("eventCard.deleteEvent"),
      startIcon: "trash",
      variant: "danger",
      // This entry has no condition here; EventCardActions leaves out the whole menu where
      // offer.hideDeleteButton is set.
      onClick: () => given.onDelete(event),
    },
  ];
  return items.filter((item) => !!item);
}
