/*
 * Lists the places of the map as buttons, each with its badge, its name and the trader linked to
 * it, and reports the id of the one pressed through onSelect. It keeps no state, and shows a line
 * of text in place of the card when there are no places.
 */
import { useTranslation } from "react-i18next";
import { Card } from "@/kit/layout/Card";
import type { SiteMapData } from "../site-map";
import { SiteMapIconBadge } from "../SiteMapIconBadge";

interface SiteMapPlaceListProps {
  data: SiteMapData;
  onSelect: (placeId: string) => void;
}

export function SiteMapPlaceList({ data: { items, links }, onSelect }: SiteMapPlaceListProps) {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "list" });
  // Gives undefined for a place without a trader and for an id that isn't among the linked
  // traders; the second line of the button then stays empty.
  const traderOn = (id: string | null) => links.traders.find((trader) => trader.id === id)?.name;
  if (!items.length) return <p className="tw:text-ink-soft">{t("empty")}</p>;
  return (
    <Card title={t("title")} subtitle={t("hint")}>
      <ul className="tw:-mx-2 tw:my-0 tw:max-h-[520px] tw:overflow-y-auto">
        {items.map(({ id, name, icon, colour, salesVendorId }) => (
          <li key={id}>
            <button
              type="button"
              className="tw:flex tw:w-full tw:items-center tw:gap-2 tw:rounded-control tw:px-2 tw:py-1.5 tw:text-left tw:hover:bg-hover tw:pointer-coarse:py-2.5"
              onClick={() => onSelect(id)}
            >
              <SiteMapIconBadge icon={icon} colour={colour} size={18} />
              <span className="tw:min-w-0">
                <span className="tw:block tw:truncate">{name}</span>
                <span className="tw:block tw:truncate tw:text-sm tw:text-ink-soft">{traderOn(salesVendorId)}</span>
              </span>
            </button>
          </li>
        ))}
      </ul>
    </Card>
  );
}
