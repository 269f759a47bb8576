/*
 * Groups one set of located records into tables of cities, regions and countries, and lets a row
 * be shown on a map. The component that holds both calls useMapFocus and passes view to the tables
 * and map to the map. A press on a row's button sets that state, and the map gets the new
 * positions with the next render.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { useColumn } from "@/kernel/lists/columns";
import { canDrawMaps } from "@/kernel/places/maps-loader";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import type { Position } from "../map/map-points";
import { fullNameOf, placesOf, type Located, type Place, type PlaceLevel } from "./places";

const PLACE_TABLES = { city: "topCities", region: "topRegions", country: "topCountries" } as const;

/** The place that the map was asked to show: `view` for the tables, `map` for the map. */
export function useMapFocus() {
  const [map, setMap] = useState<{ moveMapTo?: Position[]; narrator?: string }>({});
  // The positions are copied for every press, so pressing the same row twice hands the map a new
  // array and not the one it already has.
  return { map, view: (place: Place) => setMap({ moveMapTo: [...place.positions], narrator: fullNameOf(place) }) };
}

interface PlaceTablesProps {
  /**
   * Each record adds 1 to the total of its place, and one without a name at a level is missing
   * from that table.
   */
  records: readonly Located[];
  /** What is counted. */
  countTitle: string;
  /**
   * Receives the place with the positions of all its records, not just its name.
   */
  onView: (place: Place) => void;
}

export function PlaceTables(props: PlaceTablesProps) {
  return (
    <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:xl:grid-cols-3">
      <PlaceTable {...props} level="city" />
      <PlaceTable {...props} level="region" />
      <PlaceTable {...props} level="country" />
    </div>
  );
}

export function PlaceTable({ records, level, countTitle, onView }: PlaceTablesProps & { level: PlaceLevel }) {
  const { t } = useTranslation("events", { keyPrefix: "geographics" });
  const column = useColumn<Place>();
  const locale = useLocale();
  // Grouping and sorting run again only for new records, another level or another locale, so
  // callers should pass a stable array. The locale matters because it decides the country names.
  const places = useMemo(() => placesOf(records, level, locale), [records, level, locale]);
  // Copying yields the full name in one piece: Springfield within "Illinois, United States"
  // becomes "Springfield, Illinois, United States".
  const columns: DataTableColumn<Place>[] = [
    {
      key: "name",
      title: t(level),
      width: "minmax(100px, 1fr)",
      sortable: true,
      copyValueNormalizer: fullNameOf,
      render: (place) => (
        <span>
          {place.name} <span className="tw:block tw:text-xs tw:font-normal tw:text-ink-faint">{place.within}</span>
        </span>
      ),
    },
    column.count("total", countTitle, { width: "72px" }),
  ];
  // Kept out of the list above because it is added only where maps can be drawn; elsewhere the
  // button would have nothing to move.
  const view: DataTableColumn<Place> = {
    key: "view",
    width: "max-content",
    align: "right",
    render: (place) => <ViewOnMapButton value={fullNameOf(place)} onClick={() => onView(place)} />,
  };

  // Rows are identified by the key from placesOf, so they keep their identity when totals change
  // their order. Paging starts with the ninth place.
  return (
    <DataTable
      tableHeader={{ title: t(PLACE_TABLES[level]), isCopyAction: true }}
      columns={canDrawMaps() ? [...columns, view] : columns}
      data={places}
      getRowId={({ key }) => key}
      isMobileView={false}
      isPaginationEnabled={places.length > 8}
      initialPageSize={8}
    />
  );
}

/**
 * The visible word is the same in every row, so the aria-label names the place to tell the buttons
 * apart.
 */
function ViewOnMapButton({ value, onClick }: { value: string; onClick: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "geographics" });
  return (
    <Button
      variant="tertiary"
      size="xs"
      startIcon={<Icon name="location-pin" size={14} />}
      aria-label={t("viewOnMapAria", { location: value })}
      onClick={onClick}
    >
      {t("view")}
    </Button>
  );
}
