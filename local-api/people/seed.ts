import { slugOf } from "../names.ts";
import type { Seed } from "../workspace/collection.ts";
import type { crewFields } from "./crew.ts";
import type { volunteerFields } from "./volunteers.ts";

/** The first eight work on the winter night, and all of them at the festival. */
const CREW = {
  "Aidan Byrne": "Stage manager",
  "Rosa Lindgren": "Production manager",
  "Kit Adeyemi": "Sound engineer",
  "Paula Wren": "Monitor engineer",
  "Stefan Gruber": "Lighting designer",
  "Imogen Tate": "Artist liaison",
  "Yusuf Karim": "Stagehand",
  "Bea Holloway": "Stagehand",
  "Gareth Pugh-Lowe": "Site manager",
  "Chioma Eze": "Health and safety lead",
  "Lars Winther": "Power technician",
  "Donna Marsh": "Traffic and parking lead",
  "Tomasz Zielak": "Rigger",
  "Alice Fenn": "Camping manager",
};

export const seedCrew: Seed<typeof crewFields> = () =>
  ["101", "108"].flatMap((eventId) =>
    Object.entries(CREW)
      .slice(0, eventId === "101" ? 8 : undefined)
      .map(([name, role], index) => ({
        id: `${eventId === "101" ? "" : "1"}${index + 1}`,
        eventId,
        name,
        role,
        email: `${slugOf(name).split("-")[0]}@lanternhall.example`,
        phone: `+44 7700 900${110 + index}`,
      })),
  );

export const seedVolunteers: Seed<typeof volunteerFields> = () => [];
