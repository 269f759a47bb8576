import Supercluster from "supercluster";

export interface Position {
  latitude: number | null;
  longitude: number | null;
}

export interface MapMarker extends Position {
  /** How many people it stands for; 1 without. */
  count?: number;
}

export type Point = google.maps.LatLngLiteral & { count: number };
export type Bounds = google.maps.LatLngBoundsLiteral;

/** Those that can be drawn. A geocoder that finds nothing answers 0, 0. */
export const pointsOf = (markers: readonly MapMarker[]): Point[] =>
  markers.flatMap(({ latitude: lat, longitude: lng, count = 1 }) =>
    lat !== null && lng !== null && (lat || lng) ? { lat, lng, count } : [],
  );

/** Widens the bounds of a single point, which would be shown at the closest zoom. */
function fitBoundsAroundPoint(bounds: Bounds): Bounds {
  const { north, east, south, west } = bounds;
  if (north !== south || east !== west) return bounds;
  return { north: north + 0.2, east: east + 0.2, south: south - 0.2, west: west - 0.2 };
}

export function boundsOf(points: readonly Point[]): Bounds {
  const bounds = { north: -90, east: -180, south: 90, west: 180 };
  for (const { lat, lng } of points) {
    bounds.north = Math.max(bounds.north, lat);
    bounds.south = Math.min(bounds.south, lat);
    bounds.east = Math.max(bounds.east, lng);
    bounds.west = Math.min(bounds.west, lng);
  }
  return fitBoundsAroundPoint(bounds);
}

/** The nine in ten that are nearest the centre: one buyer overseas shouldn't shrink the first view to a world map. */
export function crowdOf(points: readonly Point[], centre?: Point): Point[] {
  const median = (axis: "lat" | "lng") => points.map((point) => point[axis]).sort((a, b) => a - b)[points.length >> 1]!;
  const { lat, lng } = centre ?? { lat: median("lat"), lng: median("lng") };
  const distance = (point: Point) => Math.hypot(point.lat - lat, point.lng - lng);
  return points.toSorted((a, b) => distance(a) - distance(b)).slice(0, Math.ceil(points.length * 0.9));
}

export const CLOSEST_ZOOM = 10;

interface Cluster extends Point {
  key: string;
  /** The points that it stands for. */
  members: () => Point[];
}

/** Gives the clusters of a view. */
export function clustererOf(points: readonly Point[]): (bounds: Bounds, zoom: number) => Cluster[] {
  const index = new Supercluster<Point, { count: number }>({
    radius: 110,
    maxZoom: CLOSEST_ZOOM,
    map: ({ count }) => ({ count }),
    reduce: (cluster, { count }) => void (cluster.count += count),
  }).load(
    points.map((point) => ({
      type: "Feature",
      properties: point,
      geometry: { type: "Point", coordinates: [point.lng, point.lat] },
    })),
  );
  return ({ west, south, east, north }, zoom) =>
    index.getClusters([west, south, east, north], Math.min(zoom, CLOSEST_ZOOM)).map(({ geometry, properties }) => {
      const [lng = 0, lat = 0] = geometry.coordinates;
      const members = () =>
        "cluster_id" in properties
          ? index.getLeaves(properties.cluster_id, Infinity).map((leaf) => leaf.properties)
          : [properties];
      return { key: `${lat} ${lng}`, lat, lng, count: properties.count, members };
    });
}
