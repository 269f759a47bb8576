/*
 * Tests how the client's record definitions and the local API fit together for the people and
 * travel lists. One test runs over a table of collections, reads their rows, converts them as the
 * client would and saves them unchanged. The others check what is worked out from one list for
 * another, such as names and counts, and what a crew member may read. Each test signs in for
 * itself and then works through requests or directly on the tables of that world.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { accommodations } from "@/travel/accommodations";
import { travelReservations } from "@/travel/travel-reservations";
import type { Collection, WorkspaceRecord } from "@/workspace/collection";
import { crew as crewTable } from "../../local-api/people/crew.ts";
import { USERS } from "../../local-api/seed.ts";
import { signIn } from "../../local-api/test-client.ts";
import { crew } from "./crew";
import { departments } from "./departments";
import { incidents } from "./incidents/incidents";
import { organisations } from "./organisations";
import { passes, passGroups, passTypes, zones } from "./passes";
import { risks } from "./risks/risks";
import { shifts } from "./shifts";
import { volunteers } from "./volunteers";

/**
 * The collections have different record types, so the cast brings them to one common type that
 * test.each can go through. The keys appear in the test names.
 */
const lists = {
  crew,
  volunteers,
  departments,
  shifts,
  organisations,
  zones,
  passTypes,
  passGroups,
  passes,
  risks,
  incidents,
  accommodations,
  travelReservations,
} as unknown as Record<string, Collection<WorkspaceRecord>>;

test.each(Object.entries(lists))(
  "saving one of the %s as it was read changes nothing but its version",
  async (_, of) => {
    const mara = signIn();
    const path = `event/101/${of.path}`;
    const before = (await mara.get(path)).data;
    // Without rows the loop below would check nothing and still pass.
    expect(before).not.toHaveLength(0);
    for (const row of before) {
      // The version must rise by one and the time of change may differ, so both are taken out.
      // Whatever else the row holds has to come back the same, which catches fields that the
      // client loses or rewrites.
      const { version, updated_at: _at, ...saved } = row;
      const answer = await mara.patch(`${path}/${row.id}`, of.toBody(parse(of.of, row)));
      expect(answer).toMatchObject({ status: 200, data: { ...saved, version: version + 1 } });
    }
  },
);

test("the next festival's draft of risks counts the incidents of the last one", async () => {
  const { data } = await signIn().post("event/105/risks/draft", { setting: "unknown" });
  // Keeps the reasons of crowd risks and drops those of other categories.
  const reasons = (data.risks as { category: string; reasons: object[] }[]).flatMap((risk) =>
    risk.category === "crowd" ? risk.reasons : [],
  );
  expect(reasons).toContainEqual({ code: "past_incidents", count: 1 });
});

test("a person's new name shows on the rota and in their department, and is offered for their pass", async () => {
  const mara = signIn();
  // The names are changed on the crew records alone, not on the shifts, departments or passes that
  // show them.
  crewTable(mara.world).change("1", { name: "Aidan Byrne-Webb" });
  crewTable(mara.world).change("7", { name: "Yusuf Karim-Webb" });
  const read = async (path: string) => (await mara.get(`event/101/${path}`)).data;
  expect((await read("shifts"))[0].assignments[0]).toMatchObject({ person_name: "Yusuf Karim-Webb" });
  expect((await read("show-day/departments"))[1].members).toMatchObject([{ name: "Aidan Byrne-Webb", is_lead: true }]);
  // The pass keeps the name it was made with and offers the new one beside it, unlike the rota.
  expect((await read("passes"))[0]).toMatchObject({ person_name: "Aidan Byrne", name_on_source: "Aidan Byrne-Webb" });
});

test("the crew reads the rota, but neither passes nor the contacts of outside organisations", async () => {
  const aidan = signIn(USERS.crew);
  expect(await aidan.get("event/101/shifts")).toMatchObject({ status: 200 });
  expect(await aidan.get("event/101/passes")).toMatchObject({ status: 403 });
  expect(await aidan.get("event/101/organisations")).toMatchObject({ status: 403 });
  // Earlier versions of a pass are refused as well, or they would give away what the list
  // withholds.
  expect(await aidan.get("event/101/intelligence/versions/pass/1")).toMatchObject({ status: 403 });
});
