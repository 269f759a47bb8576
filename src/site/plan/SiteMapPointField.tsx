// Part of the agreed set, though no page uses it today.
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { anchorOf, toPlanUnits, type MapPoint } from "../map-geometry";
import { siteMapQuery } from "../site-map";
import { SitePlanCanvas } from "../SitePlanCanvas";
import { useMapCanvasLabels } from "./useMapCanvasLabels";

interface SiteMapPointFieldProps {
  eventId: string;
  /** Parts of the plan's width and height. */
  value: MapPoint | null;
  /**
   * Gets null when the spot is cleared.
   */
  onChange: (value: MapPoint | null) => void;
}

/** Where on the site something happened. Nothing for an event whose site has no plan. */
export function SiteMapPointField({ eventId, value, onChange }: SiteMapPointFieldProps) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "pointField" });
  const labels = useMapCanvasLabels();
  const { data } = useQuery(siteMapQuery(eventId));
  const [isOpen, setOpen] = useState(false);
  const plan = data?.map.plan;
  // Nothing is shown while the map is loading either. The hooks all stand above this return, so
  // their order stays the same once a plan arrives.
  if (!plan) return null;

  const places = data.items.map(({ id, name }) => ({ value: id, label: name }));
  // Turns a tap in plan units into parts of the plan, held between 0 and 1. On a plan of 1200 by
  // 800, [300, 600] becomes [0.25, 0.75], and [-50, 400] beside it becomes [0, 0.5]. A width or
  // height of zero is divided by as 1, which avoids NaN.
  const toParts = ([x, y]: MapPoint): MapPoint => [
    Math.min(1, Math.max(0, x / (plan.width || 1))),
    Math.min(1, Math.max(0, y / (plan.height || 1))),
  ];
  // Choosing a place copies its anchor once; the value keeps no link to the place, which is why
  // the select stays at null. An unknown id, or a place without an anchor, leaves the value as it
  // was.
  function choosePlace(id: string | undefined): void {
    const item = data?.items.find((each) => each.id === id);
    const anchor = item && anchorOf(item);
    // Items keep their points as parts already, so the anchor skips `toParts`.
    if (anchor) onChange(anchor);
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        <Button
          size="sm"
          variant="tertiary"
          startIcon={<Icon name="location-pin" />}
          aria-expanded={isOpen}
          onClick={() => setOpen(!isOpen)}
        >
          {t(value ? "change" : "pick")}
        </Button>
        {value && (
          <>
            <span className="tw:text-sm tw:text-ink-soft">{t("picked")}</span>
            <Button size="sm" variant="ghost" onClick={() => onChange(null)}>
              {t("clear")}
            </Button>
          </>
        )}
      </div>
      {isOpen && (
        <>
          {places.length > 0 && (
            <Select
              isSearchable
              label={t("nearPlace")}
              placeholder={t("nearPlacePlaceholder")}
              options={places}
              value={null}
              onChange={(option) => choosePlace(option?.value)}
            />
          )}
          <p className="tw:text-sm tw:text-ink-soft">{t("hint")}</p>
          <SitePlanCanvas
            {...plan}
            {...labels}
            ariaLabel={t("label")}
            items={data.items}
            baseMap={data.map.baseMap}
            canvasHeight={300}
            showLabels={false}
            onCanvasTap={(spot) => onChange(toParts(spot))}
            overlay={({ pixelSize }) => {
              if (!value) return null;
              // The way back from `toParts`: the canvas draws in plan units.
              const [x, y] = toPlanUnits(value, plan);
              // Multiplying by `pixelSize` keeps the dot equally large on the screen at any zoom.
              // It ignores the pointer, so a tap on it still reaches the canvas.
              const dot = { fill: "#fba395", stroke: "#ffffff", strokeWidth: 2.5 * pixelSize, pointerEvents: "none" };
              return <circle cx={x} cy={y} r={9 * pixelSize} {...dot} />;
            }}
          />
        </>
      )}
    </div>
  );
}
