/*
 * Builds the site map section of an event with its tabs for the map, rules, links and move
 * requests, and the dialogs opened from its actions. The map query feeds each tab through
 * LoadState, and the dialogs read the same data. One dialog at most is open, since a single state
 * holds its name. The chosen drawing tool is also held here, because both the map and the check
 * panel set it: picking an essential in the panel closes it and readies the matching preset on the
 * map.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { isMobileDevice } from "@/kernel/device";
import { canDrawMaps } from "@/kernel/places/maps-loader";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { noted } from "@/kit/values/sentences";
import { siteMapWalkthrough, sitePlanWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { siteMapQuery, type SiteMapData } from "../site-map";
import { BaseMapDialog } from "./BaseMapDialog";
import { EssentialsPanel } from "./EssentialsPanel";
import { MapLinksView } from "./MapLinksView";
import { MapView, type Drawing } from "./MapView";
import { MoveRequestsView } from "./MoveRequestsView";
import { ReplacePlanDialog, SitePlanUploadField } from "./plan-upload";
import { PRESET_OF, presetsIn } from "./presets";
import { PublishSiteMapDialog } from "./PublishSiteMapDialog";
import { SiteMapPrintSheet } from "./SiteMapPrintSheet";
import { SiteMapReadView } from "./SiteMapReadView";
import { SiteMapStatusLine } from "./SiteMapStatusLine";
import { sitePlanQueries } from "./site-plan";
import { SitePlanRulesView } from "./SitePlanRulesView";

type Dialog = "replace" | "baseMap" | "check" | "publish" | "print";

export function SiteMapSection() {
  const { t } = useTranslation("eventSiteMap");
  const { t: planT } = useTranslation("eventSitePlan");
  const { eventId, eventName, canManage } = useWorkspace();
  const map = useQuery(siteMapQuery(eventId));
  const moves = useQuery(sitePlanQueries(eventId).moves);
  // Undefined until the requests have loaded. The tab shows a number from 1 upwards, so both
  // undefined and 0 leave its plain label.
  const waiting = moves.data?.filter(({ status }) => status === "open").length;
  // Governs drawing and the plan's own actions. The other tabs go by canManage, so rules, links
  // and requests can be changed on a phone too.
  const canEdit = canManage && !isMobileDevice();
  const [search] = useSearchParams();
  // The tabs keep their choice in this same search parameter. Without it the map tab is taken to
  // be open, and the map's actions show on that tab alone.
  const isDrawing = !search.has("view");
  const [dialog, setDialog] = useState<Dialog>();
  const [drawing, setDrawing] = useState<Drawing>({ tool: "select" });
  // The selection of the reading view, apart from the drawing state that MapView gets.
  const [readId, setReadId] = useState<string | null>(null);
  const hasPlan = !!map.data?.map.plan;
  useWalkthrough(isDrawing ? siteMapWalkthrough : sitePlanWalkthrough, { enabled: !!map.data });

  const close = () => setDialog(undefined);
  // Returns a handler for the named dialog, so it is called while rendering and not on the click.
  const open = (name: Dialog) => () => setDialog(name);

  function mapView(data: SiteMapData) {
    // Without a plan there is nothing to draw on. The upload asks for canManage and not canEdit,
    // so a first plan can come from a phone as well.
    if (!data.map.plan)
      return canManage ? (
        <SitePlanUploadField eventId={eventId} map={data.map} />
      ) : (
        <EmptyState iconName="location-pin" title={t("states.noPlan")} />
      );
    return (
      <div className="tw:flex tw:flex-col tw:gap-3">
        <SiteMapStatusLine data={data} />
        {canEdit ? (
          <MapView {...{ eventId, data, drawing }} onDrawing={setDrawing} />
        ) : (
          <SiteMapReadView data={data} selectedId={readId} onSelect={setReadId} couldEdit={canManage} />
        )}
      </div>
    );
  }

  // The keys serve as tab values and as the last part of the labels' translation keys, and their
  // order is the order of the tabs. Renaming one changes the value in the address too.
  const views = {
    map: mapView,
    rules: (data: SiteMapData) => <SitePlanRulesView eventId={eventId} data={data} canEdit={canManage} />,
    links: (data: SiteMapData) => <MapLinksView eventId={eventId} data={data} canEdit={canManage} />,
    moves: (data: SiteMapData) => <MoveRequestsView eventId={eventId} data={data} canEdit={canManage} />,
  };

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      actions={canManage && hasPlan && isDrawing && <Button onClick={open("publish")}>{t("actions.publish")}</Button>}
      secondaryActions={
        hasPlan && isDrawing
          ? [
              { label: t("actions.check"), startIcon: "sparkle", onClick: open("check") },
              { label: t("actions.print"), startIcon: "printer", onClick: open("print") },
              canEdit && { label: t("actions.replacePlan"), onClick: open("replace") },
              canEdit && canDrawMaps() && { label: t("actions.baseMap"), onClick: open("baseMap") },
            ]
          : undefined
      }
      tabs={Object.entries(views).map(([value, view]) => ({
        value,
        label: value === "moves" && waiting ? noted(planT("views.moves"), waiting) : planT(`views.${value}`),
        content: <LoadState of={map}>{view}</LoadState>,
      }))}
      tabsParameter="view"
      tabsWalkthroughId={siteMapWalkthrough.anchors.views}
    >
      {map.data && dialog === "replace" && <ReplacePlanDialog eventId={eventId} map={map.data.map} onClose={close} />}
      {map.data && dialog === "baseMap" && <BaseMapDialog eventId={eventId} data={map.data} onClose={close} />}
      {map.data && dialog === "publish" && <PublishSiteMapDialog eventId={eventId} data={map.data} onClose={close} />}
      {map.data && dialog === "print" && <SiteMapPrintSheet data={map.data} eventName={eventName} onClose={close} />}
      {dialog === "check" && (
        <EssentialsPanel
          eventId={eventId}
          canEdit={canEdit}
          onPlace={(essential) => {
            // The presets are built anew from the current items, and the one with the key listed
            // for the essential is taken. If none matches, the tool stays as it was and the panel
            // still closes.
            const preset = presetsIn(t, map.data?.items ?? []).find(({ key }) => key === PRESET_OF[essential]);
            if (preset) setDrawing({ tool: preset.kind, preset });
            close();
          }}
          onClose={close}
        />
      )}
    </DashboardSectionShell>
  );
}
