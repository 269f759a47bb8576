/*
 * Answers place searches from a short table of venues. The table is parsed once, when the module
 * loads, into full places and from these into the shorter predictions. A search gives predictions,
 * and the id of a chosen one then fetches the full place with its address parts and coordinates.
 */
import type { PlacePrediction } from "../../src/kernel/places/place.ts";
import type { DirectoryPlace } from "../../src/kernel/places/place-directory.ts";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";

// name | number | street | city | state | state code | postcode | country | country code | latitude | longitude
const venues = `
Lantern Hall|11|Quay Street|Bristol|England|England|BS1 4DA|United Kingdom|GB|51.4559|-2.5953
The Old Tram Depot|38|Upper Clapton Road|London|England|England|E5 8BQ|United Kingdom|GB|51.5601|-0.0562
Riverside Assembly Rooms|2|Belvedere Road|London|England|England|SE1 8XX|United Kingdom|GB|51.5057|-0.1168
Northlight Fields|1|Moor Lane|Leeds|England|England|LS16 8AF|United Kingdom|GB|53.8553|-1.5871
Harbourside Warehouse|7|Gas Ferry Road|Bristol|England|England|BS1 6UN|United Kingdom|GB|51.4474|-2.6081
The Glasshouse Theatre|120|Argyle Street|Glasgow|Scotland|Scotland|G2 8BH|United Kingdom|GB|55.8585|-4.2571
Liffey Quay Studios|22|North Wall Quay|Dublin|County Dublin|D|D01 V4A3|Ireland|IE|53.3478|-6.2405
Kesselhalle|36|Köpenicker Straße|Berlin|Berlin|BE|10179|Germany|DE|52.5091|13.4262
Salle des Lumières|9|Rue Oberkampf|Paris|Île-de-France|IDF|75011|France|FR|48.8631|2.3685
Foundry Ballroom|61|Wythe Avenue|New York|New York|NY|11249|United States|US|40.7219|-73.9577
Sunset Amphitheater|2301|Highland Avenue|Los Angeles|California|CA|90068|United States|US|34.1122|-118.3391
Wharf Pavilion|4|Hickson Road|Sydney|New South Wales|NSW|2000|Australia|AU|-33.8555|151.2065
Hikari Live House|2|Dogenzaka|Tokyo|Tokyo|Tokyo|150-0043|Japan|JP|35.6581|139.6975`;

/**
 * Without a short name the long one stands for both, as for the street; the state and the country
 * pass a code of their own.
 */
const part = (type: string, long_name = "", short_name = long_name) => ({ types: [type], long_name, short_name });

/**
 * The trim removes the line break after the opening backtick, which would otherwise become an
 * empty first place and shift all ids by one.
 */
const places = venues
  .trim()
  .split("\n")
  .map((line, index) => {
    // The order must match the columns named above the table. The ids count the lines from 1, so
    // Lantern Hall is `place-1`, and a line put in the middle renumbers those after it.
    const [name = "", number, street, city, state, stateCode, postcode, country, code, lat, lng] = line.split("|");
    return {
      place_id: `place-${index + 1}`,
      name,
      formatted_address: `${number} ${street}, ${city} ${postcode}, ${country}`,
      types: ["establishment", "point_of_interest"],
      latitude: Number(lat),
      longitude: Number(lng),
      address_components: [
        part("street_number", number),
        part("route", street),
        part("locality", city),
        part("administrative_area_level_1", state, stateCode),
        part("country", country, code),
        part("postal_code", postcode),
      ],
    } satisfies DirectoryPlace;
  });

const predictions = places.map(({ place_id, name, formatted_address, types }): PlacePrediction => ({
  placeId: place_id,
  description: `${name}, ${formatted_address}`,
  mainText: name,
  secondaryText: formatted_address,
  types,
}));

/**
 * Splits accented letters and drops the marks, so "Köpenicker" is found by "kopenicker". The "ß"
 * has no mark to drop and stays, so "strasse" doesn't find "Straße".
 */
const plain = (text: string): string => text.normalize("NFD").replace(/\p{M}/gu, "").toLowerCase();

/** A small directory of venues, which the pages search when they have no maps key. */
export function addPlaceRoutes({ app }: Api): void {
  app.get("/api/places", (c) => {
    // Gives null when the text has no letter or digit. The filter below then keeps nothing, so an
    // empty search has no hits.
    const words = plain(c.req.query("text") ?? "").match(/[\p{L}\p{N}]+/gu);
    // Every word must occur, in any order and also inside a longer word: "bris quay" finds Lantern
    // Hall. The state isn't in the description, so "England" finds nothing.
    const hits = predictions.filter(({ description }) => words?.every((word) => plain(description).includes(word)));
    // Takes the first five in table order, unranked: "United Kingdom" fits six venues, and The
    // Glasshouse Theatre is left out.
    return c.json({ data: hits.slice(0, 5) });
  });

  app.get("/api/places/:id", (c) => {
    const place = places.find((each) => each.place_id === c.req.param("id"));
    if (!place) throw new Refusal(404, "There is no such place");
    return c.json({ data: place });
  });
}
