/*
 * Searches for places, reads their details and turns typed text into an address. Each of these
 * asks the API's directory when maps can't be had, and otherwise loads the maps library before
 * using it. The library's callbacks are wrapped in promises, and `PlacesService` passes failures
 * of its searches and detail requests through `fail`, which reports the cause and throws a
 * translated message.
 */
import { getI18n } from "react-i18next";
import { areMapsAvailable, isMapsPresent, loadGoogleMaps } from "./maps-loader";
import { placeToAddress, type Place, type PlaceAddress, type PlacePrediction } from "./place";
import { readDirectoryPlace, searchDirectory } from "./place-directory";

/**
 * Keeps the provider's status apart from the message, so that `searchPlaces` can tell an exhausted
 * quota from other failures.
 */
class PlacesApiError extends Error {
  constructor(readonly status: string) {
    super(`Google Places API error: ${status}`);
  }
}

/** Reports what went wrong and fails with what the user may read. */
function fail(reason: "notLoaded" | "busy" | "searchFailed" | "detailsFailed", cause: unknown): never {
  reportError(cause);
  throw new Error(getI18n().t(`common:places.${reason}`), { cause });
}

type Bounds = google.maps.LatLngBounds | google.maps.LatLngBoundsLiteral;

interface SearchArea {
  position?: { coords: { latitude: number; longitude: number; accuracy: number } };
  bounds?: Bounds;
}

/**
 * A position outweighs given bounds: it becomes the box around a circle whose radius is the
 * position's accuracy in metres. That needs the maps library, so call this only after it has
 * loaded.
 */
function boundsOf({ position, bounds }: SearchArea): Bounds | undefined {
  if (!position) return bounds;
  const { latitude: lat, longitude: lng, accuracy: radius } = position.coords;
  return new google.maps.Circle({ center: { lat, lng }, radius }).getBounds() ?? undefined;
}

/** Searches places through the maps interface, or in the API's own directory where no maps key is set. */
export class PlacesService {
  /**
   * Stays undefined if the service is built before the library has loaded; `ensureReady` fills it
   * in later.
   */
  #autocomplete = isMapsPresent() ? new google.maps.places.AutocompleteService() : undefined;

  isLoaded(): boolean {
    return isMapsPresent() && !!this.#autocomplete;
  }

  async ensureReady(): Promise<void> {
    // Resolves without loading anything when maps can't be had, so `isLoaded` may still be false
    // afterwards.
    if (!areMapsAvailable()) return;
    await loadGoogleMaps().catch((cause: unknown) => fail("notLoaded", cause));
    this.#autocomplete ??= new google.maps.places.AutocompleteService();
  }

  async searchPlaces(text: string, area: SearchArea = {}): Promise<PlacePrediction[]> {
    if (!areMapsAvailable()) return searchDirectory(text).catch((cause: unknown) => fail("searchFailed", cause));
    await this.ensureReady();
    const hits = await this.getPlacePredictions(text, boundsOf(area)).catch((cause: unknown) =>
      fail(cause instanceof PlacesApiError && cause.status === "OVER_QUERY_LIMIT" ? "busy" : "searchFailed", cause),
    );
    return hits.map(({ place_id, description, structured_formatting, types }) => ({
      placeId: place_id,
      description,
      mainText: structured_formatting?.main_text ?? "",
      secondaryText: structured_formatting?.secondary_text ?? "",
      types,
    }));
  }

  async getPlaceDetails(placeId: string, attributions?: HTMLDivElement): Promise<Place> {
    if (!areMapsAvailable()) return readDirectoryPlace(placeId).catch((cause: unknown) => fail("detailsFailed", cause));
    await this.ensureReady();
    // The library wants an element for attributions; a detached one will do when the caller has no
    // place for them.
    const service = new google.maps.places.PlacesService(attributions ?? document.createElement("div"));
    const [place, status] = await new Promise<[Place | null, string]>((resolve) =>
      service.getDetails({ placeId }, (...answer) => resolve(answer)),
    );
    if (status === "OK" && place) return place;
    return fail("detailsFailed", new Error(`Failed to get place details: ${status}`));
  }

  getPlacePredictions(input: string, bounds?: Bounds): Promise<google.maps.places.AutocompletePrediction[]> {
    return new Promise((resolve, reject) => {
      // A throw inside the promise's executor rejects the promise, so callers meet it in the same
      // way as a failed status.
      if (!this.#autocomplete) throw new Error(getI18n().t("common:places.notLoaded"));
      void this.#autocomplete.getPlacePredictions({ input, bounds }, (hits, status: string) => {
        // No match is an answer, not a failure: null hits become an empty list.
        if (status === "OK" || status === "ZERO_RESULTS") resolve(hits ?? []);
        else reject(new PlacesApiError(status));
      });
    });
  }
}

/** The address that a typed text means: `venue` is null when nothing matches, and absent when nobody could be asked. */
export async function geocodeAddress(query = ""): Promise<{ query?: string; venue?: PlaceAddress | null }> {
  if (!query) return {};
  if (!areMapsAvailable()) {
    const [hit] = await searchDirectory(query);
    return { query, venue: hit ? placeToAddress(await readDirectoryPlace(hit.placeId)) : null };
  }
  // A failed load isn't passed on; the check below then answers with an empty object.
  await loadGoogleMaps().catch(() => {});
  if (!isMapsPresent()) return {};
  const [results, status] = await new Promise<[Place[] | null, string]>((resolve) => {
    // The callback hears of every outcome; the promise only repeats the failures.
    new google.maps.Geocoder().geocode({ address: query }, (...answer) => resolve(answer))?.catch(() => {});
  });
  // Other statuses reach the caller as a raw `PlacesApiError`, neither reported nor translated
  // here.
  if (!["OK", "ZERO_RESULTS", "REQUEST_DENIED"].includes(status)) throw new PlacesApiError(status);
  return { query, venue: results?.[0] ? placeToAddress(results[0]) : null };
}
