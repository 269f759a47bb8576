/** Where the travel provider knows hotels and airports. */
export interface PlaceRow {
  id: string;
  name: string;
  code: string;
  airport: string;
  country: string;
  latitude: number;
  longitude: number;
}

/**
 * The id comes from the name, "New York" giving "new-york", so two places of one name would share
 * an id and placeOf would find only the first.
 */
const place = (
  name: string,
  code: string,
  airport: string,
  country: string,
  latitude: number,
  longitude: number,
): PlaceRow => ({ id: name.toLowerCase().replaceAll(" ", "-"), name, code, airport, country, latitude, longitude });

export const PLACES = [
  place("Bristol", "BRS", "Bristol Airport", "GB", 51.4545, -2.5879),
  place("London", "LHR", "Heathrow Airport", "GB", 51.5072, -0.1276),
  place("Manchester", "MAN", "Manchester Airport", "GB", 53.4808, -2.2426),
  place("Edinburgh", "EDI", "Edinburgh Airport", "GB", 55.9533, -3.1883),
  place("Dublin", "DUB", "Dublin Airport", "IE", 53.3498, -6.2603),
  place("Paris", "CDG", "Charles de Gaulle Airport", "FR", 48.8566, 2.3522),
  place("Amsterdam", "AMS", "Schiphol Airport", "NL", 52.3676, 4.9041),
  place("Berlin", "BER", "Berlin Brandenburg Airport", "DE", 52.52, 13.405),
  place("Barcelona", "BCN", "El Prat Airport", "ES", 41.3874, 2.1686),
  place("New York", "JFK", "John F. Kennedy Airport", "US", 40.7128, -74.006),
  place("Kyoto", "KIX", "Kansai Airport", "JP", 35.0116, 135.7681),
];

/**
 * Upper and lower case count: "bristol" and "BRS" both find Bristol, "Bristol" and "brs" give
 * undefined.
 */
export const placeOf = (idOrCode: unknown) => PLACES.find(({ id, code }) => id === idOrCode || code === idOrCode);

/** In kilometres, near enough to tell how far a flight is. */
export function distanceBetween(a: PlaceRow, b: PlaceRow): number {
  // Treats the ground as flat: degrees of longitude are shortened by the cosine of the middle
  // latitude, where 360 both halves the sum and turns it into radians. Bristol to Edinburgh is
  // about 0.36 degrees across and 4.50 up, so 4.51 * 111 gives 501.
  const [x, y] = [
    (a.longitude - b.longitude) * Math.cos(((a.latitude + b.latitude) * Math.PI) / 360),
    a.latitude - b.latitude,
  ];
  return Math.round(Math.hypot(x, y) * 111);
}
