/*
 * Shows the map without any means of changing it: the canvas, the details of the selected place
 * and the key below. The selection lives in the parent, so a tap goes out through onSelect and
 * comes back as selectedId, from which the card is filled. SiteMapItemDetails looks up the names
 * behind the place's ids in the links of the same data, and leaves out the facts that aren't
 * known.
 */
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { siteMapWalkthrough } from "@/kit/walkthrough/definitions/site";
import type { SiteMapData, SiteMapItem } from "../site-map";
import { buildSiteMapLegendEntries } from "../site-map-legend";
import { SiteMapIconBadge } from "../SiteMapIconBadge";
import { SiteMapLegend } from "../SiteMapLegend";
import { SitePlanCanvas } from "../SitePlanCanvas";
import { useMapCanvasLabels } from "../plan/useMapCanvasLabels";
import { canvasHeightOf } from "../canvas-height";

interface SiteMapReadViewProps {
  data: SiteMapData;
  selectedId: string | null;
  onSelect: (placeId: string) => void;
  /** On a larger screen. */
  couldEdit: boolean;
}

/** The map for reading: on a phone, and for those who don't draw it. */
export function SiteMapReadView({ data, selectedId, onSelect, couldEdit }: SiteMapReadViewProps) {
  const { t } = useTranslation("eventSiteMap");
  const labels = useMapCanvasLabels();
  const { plan, baseMap } = data.map;
  // An id whose place is no longer among the items finds nothing, and the card disappears.
  const selected = data.items.find(({ id }) => id === selectedId);
  if (!plan) return null;
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {couldEdit && <Callout>{t("states.phoneEdit")}</Callout>}
      <SitePlanCanvas
        {...plan}
        {...labels}
        items={data.items}
        baseMap={baseMap}
        selectedId={selectedId}
        keyboardHint={t("canvas.readHint")}
        canvasHeight={canvasHeightOf(plan, { screen: 65, most: 640, least: 320 })}
        data-walkthrough={siteMapWalkthrough.anchors.canvas}
        onItemTap={onSelect}
      />
      <div aria-live="polite">
        {selected && (
          <Card>
            <p className="tw:mb-3 tw:flex tw:items-center tw:gap-2 tw:font-semibold">
              <SiteMapIconBadge icon={selected.icon} colour={selected.colour} size={22} />
              {selected.name}
            </p>
            <SiteMapItemDetails place={selected} data={data} />
          </Card>
        )}
      </div>
      <SiteMapKey data={data} />
    </div>
  );
}

function SiteMapKey({ data }: { data: Pick<SiteMapData, "items"> }) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "icons" });
  // useLocale is a hook, but may stand in the argument because it is called on every render.
  return <SiteMapLegend entries={buildSiteMapLegendEntries(data.items, (icon) => t(icon), useLocale())} />;
}

function SiteMapItemDetails({ place, data: { links } }: { place: SiteMapItem; data: SiteMapData }) {
  const { t } = useTranslation("eventSiteMap");
  const { icon, itemType, quantity, notes, isPublic } = place;
  // Gives undefined both for null and for an id that isn't in the records, so the row is left out
  // further down.
  const nameOf = (records: { id: string; name: string }[], wanted: string | null) =>
    records.find(({ id }) => id === wanted)?.name;
  // The keys are also the last part of the labels' translation keys, and their order is the order
  // of the rows. A new fact therefore needs a text under "fields" too. The icon's name stands in
  // for the type when itemType is null or undefined.
  const facts = {
    type: itemType ?? (icon && t(`icons.${icon}`)),
    quantity,
    stage: nameOf(links.stages, place.stageId),
    trader: nameOf(links.traders, place.salesVendorId),
    department: nameOf(links.departments, place.departmentId),
    notes: notes && <span className="tw:whitespace-pre-line">{notes}</span>,
    public: t(isPublic ? "panel.yes" : "panel.no"),
  };
  // Drops null, undefined and empty text, but keeps a quantity of 0, which a plain truth test
  // would lose.
  const known = Object.entries(facts).filter(([, value]) => value != null && value !== "");
  return (
    <DefinitionList>
      {known.map(([field, value]) => (
        <DefinitionItem key={field} label={t(`fields.${field}`)}>
          {value}
        </DefinitionItem>
      ))}
    </DefinitionList>
  );
}
