/*
 * Covers the conversion of places to addresses, the directory that stands in for maps, the sharing
 * of the maps script and the outcomes of a search. The directory test runs against the local API,
 * while the maps tests use stubbed globals and captured script elements, so no maps library is
 * fetched.
 */
import { afterEach, expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { createApi } from "../../../local-api/server";
import { appConfig } from "../config";
import { loadGoogleMaps } from "./maps-loader";
import { placeToAddress } from "./place";
import { geocodeAddress, PlacesService } from "./places-service";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // The tests write the key straight into the shared config, which neither of the calls above
  // undoes.
  appConfig.GOOGLE_MAPS_KEY = "";
});

/**
 * The country's long name is German on purpose: the expected "United Kingdom" can then only come
 * from the country table.
 */
const place = {
  address_components: [
    { types: ["route"], long_name: "Cable Street", short_name: "Cable St" },
    { types: ["postal_town"], long_name: "Manchester", short_name: "Manchester" },
    { types: ["political", "administrative_area_level_1"], long_name: "England", short_name: "ENG" },
    { types: ["country", "political"], long_name: "Vereinigtes Königreich", short_name: "GB" },
  ],
};

test.each([
  [{}, { street: "Cable Street", city: "Manchester", state: "England", country: "United Kingdom", postalCode: "" }],
  [{ useLongNames: false }, { street: "cable st", state: "eng", country: "gb" }],
  [{ useCountryShortName: true }, { state: "England", country: "gb" }],
  [{ isVlDomain: true, useLongNames: false }, { state: "ENG" }],
])("a place's address with %j", (options, address) => expect(placeToAddress(place, options)).toMatchObject(address));

test("without a maps key, places come from the API's directory", async () => {
  const api = createApi();
  vi.stubGlobal("fetch", (address: string) => api.request(address));
  const places = new PlacesService();
  const [hit] = await places.searchPlaces("kopenicker berlin");
  const address = placeToAddress(await places.getPlaceDetails(hit!.placeId));
  expect(address).toMatchObject({ venueName: "Kesselhalle", country: "Germany", latitude: 52.5091 });
  expect(await geocodeAddress("Nowhere")).toEqual({ query: "Nowhere", venue: null });
});

test("callers share one maps script, and after its failure, which doesn't tell the key, try again", async () => {
  appConfig.GOOGLE_MAPS_KEY = "the-key";
  const scripts: unknown[] = [];
  // Captures the script elements instead of inserting them, so that the test decides through `end`
  // when a load succeeds or fails.
  vi.spyOn(document.head, "append").mockImplementation((script) => void scripts.push(script));
  const end = (outcome: string) => (scripts.at(-1) as HTMLElement).dispatchEvent(new Event(outcome));

  const loads = Promise.all([loadGoogleMaps(), loadGoogleMaps()]);
  end("error");
  // The lookahead rejects a message that has the key anywhere after the prefix.
  await expect(loads).rejects.toThrow(/^Failed to load script: (?!.*the-key)/);
  expect(scripts).toHaveLength(1);

  const again = loadGoogleMaps();
  // Must come after the second call, which would otherwise resolve without a script, and before
  // the load event, so that the first readiness check already passes.
  vi.stubGlobal("google", { maps: { places: {} } });
  end("load");
  await again;
  expect(scripts).toHaveLength(2);
});

test.each([
  [
    "OK",
    [{ place_id: "p", structured_formatting: { main_text: "Hall" } }],
    [{ placeId: "p", mainText: "Hall", secondaryText: "" }],
  ],
  ["ZERO_RESULTS", null, []],
  ["OVER_QUERY_LIMIT", null, { message: "Place search is busy right now. Try again in a moment." }],
  ["UNKNOWN_ERROR", null, { message: "We couldn't search for places. Try again." }],
])("a search that the provider answers with %s", async (status, hits, outcome) => {
  const report = vi.fn();
  vi.stubGlobal("reportError", report);
  class AutocompleteService {
    getPlacePredictions = (_request: unknown, answer: (...answer: unknown[]) => void) => answer(hits, status);
  }
  // With the library present, maps count as available without a key, and the service takes up the
  // fake when it is built.
  vi.stubGlobal("google", { maps: { places: { AutocompleteService } } });
  await loadTexts();
  // Turning a rejection into a value lets one matcher check both hit lists and errors.
  expect(await new PlacesService().searchPlaces("hall").catch((failure: unknown) => failure)).toMatchObject(outcome);
  expect(report).toHaveBeenCalledTimes(Array.isArray(outcome) ? 0 : 1);
});
