/*
 * Sums up the map in one line: a badge for its public state, its scale or the lack of one, and the
 * number of places.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import type { SiteMapData } from "../site-map";
import { writeDistance } from "./site-plan-texts";

/** Whether attendees see the map as it is, its scale, and how much is on it. */
export function SiteMapStatusLine({ data: { map, items } }: { data: SiteMapData }) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "status" });
  const format = useFormat();
  // The order matters: an unpublished map is never called out of date, even when publicOutOfDate
  // is set. The three names are also keys of the badge looks and of the texts.
  const state = !map.isPublished ? "notPublished" : map.publicOutOfDate ? "outOfDate" : "published";
  const looks = { notPublished: "silver", outOfDate: "pending", published: "success" } as const;
  const scale = map.scale ? t("scale", { distance: writeDistance(format, map.scale.metres) }) : t("noScale");
  return (
    <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
      <Badge variant={looks[state]} text={t(state)} />
      <span>{`${scale} · ${t("itemCount", { count: items.length })}`}</span>
    </p>
  );
}
