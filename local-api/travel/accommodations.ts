import type { Api } from "../api.ts";
import { artists } from "../artists/artists.ts";
import { crew } from "../people/crew.ts";
import { addCollection, noText, workspaceTable } from "../workspace/collection.ts";
import { offerRegularly } from "../workspace/regular-lists.ts";
import { seedAccommodations } from "./seed.ts";

export const accommodationFields = { name: "", address: noText, type: "hotel", specification: noText };

export const accommodations = workspaceTable(accommodationFields, seedAccommodations);

offerRegularly("rooming_list", {
  name: "Rooming list",
  slug: "accommodation",
  hasPeoplesNames: true,
  rowsOf: (world, eventId, withContacts) =>
    [
      ...artists(world)
        .all()
        .map((artist) => ({ ...artist, name: artist.display_name, phone: artist.primary_contact_phone })),
      ...crew(world).all(),
    ]
      .filter((person) => person.eventId === eventId && person.accommodation_id)
      .map((person) => ({
        Hotel: accommodations(world).find(person.accommodation_id!)?.name,
        Name: person.name,
        Arrives: person.check_in_date,
        Leaves: person.check_out_date,
        ...(withContacts && { Phone: person.phone }),
      })),
});

export const addAccommodationRoutes = (api: Api) =>
  addCollection(api, {
    path: "accommodations",
    kind: "accommodation",
    section: "accommodation",
    table: accommodations,
    fields: accommodationFields,
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
  });
