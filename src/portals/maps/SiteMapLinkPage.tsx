/*
 * Shows a shared site map to whoever opens its link, without any means to change it. TokenPage
 * reads the link and decides between the loading, failed, gone and open states; once there is a
 * map, SharedSiteMap draws it. The same items feed the canvas, the legend and the two lists below,
 * so these agree with each other. Without a plan a notice takes the canvas's place, and the legend
 * and lists are still drawn.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useLocale } from "@/kernel/format/useLocale";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { canvasHeightOf } from "@/site/canvas-height";
import type { SiteMapItem } from "@/site/site-map";
import { buildSiteMapLegendEntries } from "@/site/site-map-legend";
import { formatLinkExpiry, siteMapLinkQuery, type SiteMapLinkView } from "@/site/site-map-link";
import { SiteMapIconBadge } from "@/site/SiteMapIconBadge";
import { SiteMapLegend } from "@/site/SiteMapLegend";
import { SitePlanCanvas } from "@/site/SitePlanCanvas";
import { PublicHeader } from "../PublicFrame";
import { TokenPage } from "../TokenPage";

/** The site, as the event team shares it with the fire service, an accessibility team or a supplier. */
export function SiteMapLinkPage() {
  // The key prefix makes t("goneTitle") read linkPage.goneTitle. SharedSiteMap has no prefix, as
  // it also needs texts outside linkPage.
  const { t } = useTranslation("eventSitePlan", { keyPrefix: "linkPage" });
  const { token = "" } = useParams();
  // One pair serves both an unknown link and a closed one, so a visitor can't tell from the words
  // which it is. The type is written out because the array would otherwise be a string[] and not a
  // pair.
  const isGone: [string, string] = [t("goneTitle"), t("goneBody")];
  return (
    <TokenPage
      keepsLastPage
      width={960}
      link={siteMapLinkQuery(token)}
      closedIcon="warning"
      texts={{
        loading: t("loading"),
        failed: [t("errorTitle"), t("errorBody")],
        notFound: isGone,
        // Whatever the link was closed for, the text is the same, so the state passed in isn't
        // read.
        closed: () => isGone,
      }}
    >
      {(map) => <SharedSiteMap map={map} />}
    </TokenPage>
  );
}

/**
 * Draws one reading of the map. All that it shows is derived from the map on each drawing and
 * nothing is kept in state, so a newer reading replaces it whole.
 */
function SharedSiteMap({ map }: { map: SiteMapLinkView }) {
  const { t } = useTranslation("eventSitePlan");
  // The icon names live in a namespace of their own, apart from the page's texts.
  const { t: siteMapT } = useTranslation("eventSiteMap");
  const locale = useLocale();
  const { organiser, event, name, audience, plan, baseMap, items, expiresAt } = map;
  // True when the organiser has no logo and is called the same as the event, spaces at the ends
  // aside: "Harbour Fair " and "Harbour Fair" match. The event's name is then left out of the
  // facts, so that it isn't said twice. Without an organiser the comparison is with undefined,
  // which gives false, and the event is named.
  const isNamedAbove = !organiser?.logoUrl && organiser?.name.trim() === event.name.trim();
  // Keeping clear comes first: an item that is also for this audience is listed here and not among
  // the places. An item that is neither is in no list, but it is still passed to the canvas and
  // the legend.
  const keepClear = items.filter((item) => item.keepClear);
  const places = items.filter((item) => item.forAudience && !item.keepClear);
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("linkPage.title", { name })}
        facts={[isNamedAbove ? "" : event.name, event.venueName]}
      >
        <p>{sentences(t(`audiences.${audience}.shows`, { defaultValue: "" }), t("linkPage.live"))}</p>
      </PublicHeader>
      {plan ? (
        <SitePlanCanvas
          {...plan}
          items={items}
          baseMap={baseMap}
          hasStillGround
          ariaLabel={t("linkPage.mapLabel", { name })}
          zoomInLabel={t("map.zoomIn")}
          zoomOutLabel={t("map.zoomOut")}
          resetViewLabel={t("map.fit")}
          canvasHeight={canvasHeightOf(plan, { screen: 70, most: 640, least: 320 })}
        />
      ) : (
        <Callout>{t("linkPage.noPlan")}</Callout>
      )}
      <SiteMapLegend entries={buildSiteMapLegendEntries(items, (icon) => siteMapT(`icons.${icon}`), locale)} />
      {keepClear.length > 0 && <SiteMapItemList title={t("linkPage.keepClear")} items={keepClear} />}
      {places.length > 0 && <SiteMapItemList title={t("linkPage.places")} items={places} />}
      {expiresAt && (
        <footer className="tw:text-sm tw:text-ink-soft">
          {t("linkPage.until", { when: formatLinkExpiry(expiresAt, locale) })}
        </footer>
      )}
    </>
  );
}

/**
 * A quantity is written only above one: missing, 0 and 1 all give the bare name. An item "First
 * aid" with quantity 2 and an icon of that name reads "First aid × 2 · First aid", the last part
 * being the translated icon, which is left out when there is none.
 */
function SiteMapItemList({ title, items }: { title: string; items: SiteMapItem[] }) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "icons" });
  return (
    <Card title={title}>
      <ul className="tw:flex tw:flex-col tw:gap-2">
        {items.map(({ id, icon, colour, name, quantity }) => (
          <li key={id} className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
            <SiteMapIconBadge icon={icon} colour={colour} size={18} />
            <span className="tw:min-w-0 tw:wrap-anywhere">
              {name}
              {(quantity ?? 0) > 1 && ` × ${quantity}`}
              {icon && <span className="tw:text-ink-soft">{` · ${t(icon)}`}</span>}
            </span>
          </li>
        ))}
      </ul>
    </Card>
  );
}
