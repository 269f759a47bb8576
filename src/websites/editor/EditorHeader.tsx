/*
 * Draws the editor's top bar, with the site's name and state, its save status, the device switch,
 * the preview and the publish button. The site record and the list of unsaved changes together
 * decide the text and weight of the publish button. Nothing is published here: a click notes
 * whether input is unsaved and opens the dialog, which gets that answer. The way back and the tour
 * button appear only for websites that do not belong to an event.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { websiteBuilderEditorWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { WalkthroughReplayButton } from "@/kit/walkthrough/WalkthroughReplayButton";
import type { PanelProps } from "./panels";
import type { Site } from "../sites/site-records";
import { useSiteActions } from "../sites/useSiteActions";
import { DEVICES, type Device } from "./devices";
import { useUnsavedChanges } from "../saving/useSaveStatus";
import { SaveStatusIndicator } from "./SaveStatusIndicator";

/**
 * The dynamic import keeps the dialog's code out of what the editor loads at first; it is fetched
 * when whenWanted calls this function.
 */
const PublishDialog = whenWanted(async () => (await import("../publishing/PublishDialog")).PublishDialog);

interface EditorHeaderProps extends Pick<PanelProps, "brandId" | "site" | "goTo"> {
  device: Device;
  onDevice: (device: Device) => void;
  /**
   * A function instead of a flag, so the answer is taken at the moment of the click and the header
   * need not follow each keystroke.
   */
  hasUnsaved: () => boolean;
}

/**
 * Names the state for the badge. A published site is liveWithChanges or live, unpublished becomes
 * offline, and other statuses pass through under their own name. A missing hasUnpublishedChanges
 * counts as live here.
 */
function publishStateOf({ status, hasUnpublishedChanges }: Site): string {
  if (status === "published") return hasUnpublishedChanges ? "liveWithChanges" : "live";
  return status === "unpublished" ? "offline" : status;
}

export function EditorHeader({ brandId, site, goTo, device, onDevice, hasUnsaved }: EditorHeaderProps) {
  const { t } = useTranslation("websiteBuilder");
  // Undefined while the dialog is closed. The object keeps the answer from the click, so it stays
  // the same while the dialog is open.
  const [publishing, setPublishing] = useState<{ hasUnsaved: boolean }>();
  const { previewSite } = useSiteActions(brandId);
  const state = publishStateOf(site);
  const isSaved = !useUnsavedChanges(site.id).length;
  // The comparison with false is stricter than the state above: if hasUnpublishedChanges is
  // missing, the state is live, but the button does not claim that all is up to date. Changes not
  // yet saved prevent that claim too.
  const isUpToDate = state === "live" && site.hasUnpublishedChanges === false && isSaved;
  // A published site with changes gives publishChanges, and a site with any other status gives
  // publish. Being up to date alters only the text and the look; the button still opens the
  // dialog.
  const button = isUpToDate ? "upToDate" : site.status === "published" ? "publishChanges" : "publish";
  return (
    <header
      data-walkthrough="site-editor-intro"
      className="tw:flex tw:min-h-13 tw:shrink-0 tw:items-center tw:gap-2 tw:border-b tw:border-line tw:bg-surface tw:px-3 tw:md:gap-3"
    >
      {!site.eventId && (
        <Button
          as={Link}
          to={`/brand/${brandId}/websites`}
          variant="ghost"
          size="icon"
          aria-label={t("page.title")}
          startIcon={<Icon name="left-arrow" size={18} />}
        />
      )}
      <div className="tw:flex tw:min-w-0 tw:grow tw:items-center tw:gap-x-3">
        <h1 className="tw:truncate tw:text-lg tw:font-semibold">{site.name}</h1>
        <span className="tw:max-md:hidden">
          <StatusBadge
            status={state}
            texts="websiteBuilder:publish.state"
            exceptions={{ liveWithChanges: "pending" }}
          />
        </span>
        <SaveStatusIndicator siteId={site.id} />
      </div>
      {/* Elsewhere the sidebar offers the tour. */}
      {!site.eventId && (
        <WalkthroughReplayButton config={websiteBuilderEditorWalkthrough} className="tw:max-lg:hidden" />
      )}
      <SegmentedSwitch
        iconsOnly
        size="small"
        ariaLabel={t("editor.shell.device")}
        walkthroughId="site-shell-device"
        className="tw:max-md:hidden"
        value={device}
        onChange={onDevice}
        options={(Object.keys(DEVICES) as Device[]).map((value) => {
          // Renamed because Icon is already imported in this module, and capitalised because JSX
          // takes lowercase names for HTML elements.
          const { Icon: DeviceIcon } = DEVICES[value];
          return { value, label: t(`editor.shell.devices.${value}`), icon: <DeviceIcon size={16} /> };
        })}
      />
      <Button
        variant="tertiary"
        isLoading={previewSite.isPending}
        onClick={() => previewSite.start(site)}
        aria-label={t("editor.shell.preview")}
        className="tw:shrink-0"
      >
        <span className="tw:flex tw:items-center tw:gap-2">
          <Icon name="eye" size={16} />
          <span className="tw:max-md:hidden">{t("editor.shell.preview")}</span>
        </span>
      </Button>
      <div data-walkthrough="site-editor-publish" className="tw:shrink-0">
        <Button
          variant={isUpToDate ? "tertiary" : "primary"}
          data-walkthrough="site-publish-button"
          onClick={() => setPublishing({ hasUnsaved: hasUnsaved() })}
        >
          {t(`publish.button.${button}`)}
        </Button>
      </div>
      {publishing && (
        <PublishDialog
          {...publishing}
          brandId={brandId}
          site={site}
          goTo={goTo}
          onClose={() => setPublishing(undefined)}
        />
      )}
    </header>
  );
}
