import { apiClient } from "@/kernel/api/api-client";
import { textOr } from "@/kernel/api/fallback-fields";
import { readList, toNumberOr } from "@/kernel/api/loose-values";
import {
  field,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { useWrite } from "@/kernel/form/useWrite";
import { toServerBody } from "@/workspace/collection";
import { describeSectionFailure } from "@/workspace/describe-failure";
import type { MapPoint } from "./map-geometry";

/** Parts of the plan's width and height, from its top left corner. */
const PlanPoint = field((value): MapPoint => {
  const [x, y] = readList(value);
  return [toNumberOr(x), toNumberOr(y)];
});

/** A place that the event team has drawn on the plan. */
export const SiteMapItem = record({
  id,
  kind: oneOf("point", "line", "area"),
  points: list(PlanPoint),
  name: text,
  /** One of `siteMapIcons`. */
  icon: optional(text),
  /** Its icon's, unless it has its own. */
  colour: optional(text),
  /** What kind of place it is, in the event team's own words. */
  itemType: optional(text),
  quantity: optional(number),
  notes: optional(text),
  stageId: optional(id),
  /** The trader who has this pitch. */
  salesVendorId: optional(id),
  departmentId: optional(id),
  /** On the attendees' map too. */
  isPublic: flag,
  version: number,
  /** On a map that was shared by a link: it must stay clear, or is there for those who got the link. */
  keepClear: flag,
  forAudience: flag,
});
export type SiteMapItem = Infer<typeof SiteMapItem>;

export const SitePlan = record({ imageUrl: text, width: number, height: number });

export const BaseMap = record({
  kind: textOr("road"),
  /** What lies under the middle of the plan, how far it is turned to the right of north, and how many metres wide it is. */
  placement: record({ lat: number, lng: number, rotation: number, metres: number }),
  /** How far the map shows through the plan, from 0 to 100. */
  opacity: number,
});
export type BaseMap = Infer<typeof BaseMap>;

const linked = list(record({ id, name: text, version: number }));

export const SiteMapData = record({
  map: record({
    plan: optional(SitePlan),
    baseMap: optional(BaseMap),
    /** Two points of the plan, and how far apart they are on the ground. */
    scale: optional(record({ a: PlanPoint, b: PlanPoint, metres: number })),
    isPublished: flag,
    /** The attendees still see an older map. */
    publicOutOfDate: flag,
    version: number,
  }),
  items: list(SiteMapItem),
  /** What places can point to. */
  links: record({ stages: linked, traders: linked, departments: linked }),
});
export type SiteMapData = Infer<typeof SiteMapData>;
export type SiteMap = SiteMapData["map"];

const pathOf = (eventId: string) => `event/${eventId}/site-map`;

/** The site map, and below the second path what is worked out from it: the pitch check and Orin's plan. */
export const siteMapPaths = (eventId: string): [map: string, plan: string] => [
  pathOf(eventId),
  `event/${eventId}/site-plan`,
];

export const siteMapQuery = (eventId: string) => ({
  ...recordQuery({ path: pathOf(eventId), of: SiteMapData }),
  meta: { follows: ["site_map", "site_map_item", "stage", "sales_vendor", "department"] },
});

export interface NewPlace extends Pick<SiteMapItem, "kind" | "points" | "name"> {
  icon?: string;
  itemType?: string;
}

export type PlaceChanges = Partial<Omit<SiteMapItem, "id" | "version" | "keepClear" | "forAudience">>;
type MapChanges = Partial<Pick<SiteMap, "scale" | "baseMap">>;

/** What the event team does to its map. Each write is based on the version that was shown. */
export function useSiteMapWrites(eventId: string) {
  const path = pathOf(eventId);
  const shared = {
    refreshes: { path: siteMapPaths(eventId) },
    failure: (failure: unknown) => describeSectionFailure("eventSiteMap", failure),
  };
  const ofPlace = ({ id: placeId }: SiteMapItem) => `${path}/items/${placeId}`;
  return {
    uploadPlan: useWrite({
      ...shared,
      write({ map, file }: { map: SiteMap; file: File }, attempt) {
        const form = new FormData();
        form.append("file", file);
        form.append("expected_version", String(map.version));
        return apiClient.post(`${path}/plan`, form, attempt);
      },
    }),
    changeMap: useWrite({
      ...shared,
      write: ({ map, changes }: { map: SiteMap; changes: MapChanges }, attempt) =>
        apiClient.patch(path, { ...toServerBody(changes), expected_version: map.version }, attempt),
    }),
    publish: useWrite({
      ...shared,
      write: ({ version }: SiteMap, attempt) =>
        apiClient.post(`${path}/publish`, { expected_version: version }, attempt),
    }),
    takeDown: useWrite({
      ...shared,
      write: ({ version }: SiteMap, attempt) =>
        apiClient.post(`${path}/take-down`, { expected_version: version }, attempt),
    }),
    /** Gives the stored place, if the answer does. */
    addPlace: useWrite({
      ...shared,
      write: async (place: NewPlace, attempt) =>
        readSaved(SiteMapItem, await apiClient.post(`${path}/items`, toServerBody(place), attempt), undefined),
    }),
    changePlace: useWrite({
      ...shared,
      async write({ place, changes }: { place: SiteMapItem; changes: PlaceChanges }, attempt) {
        const body = { ...toServerBody(changes), expected_version: place.version };
        // A move that waited is sent as its page closes.
        const answer = await apiClient.patch(ofPlace(place), body, { ...attempt, keepalive: !!changes.points });
        const stored = readSaved(SiteMapItem, answer, undefined);
        if (stored) return stored;
        // The next change needs its version.
        const now = await queryClient.fetchQuery({ ...siteMapQuery(eventId), staleTime: 0 }).catch(() => undefined);
        return now?.items.find(({ id: itemId }) => itemId === place.id) ?? { ...place, ...changes };
      },
    }),
    removePlace: useWrite({
      ...shared,
      write: (place: SiteMapItem, attempt) =>
        apiClient.delete(ofPlace(place), { ...attempt, params: { expected_version: place.version } }),
    }),
  };
}
