import { expect, test } from "vitest";
import { SECOND } from "../../clock.ts";
import { FORM_DEFAULTS, forms } from "../../events/forms/records.ts";
import { STARTERS } from "../../events/forms/starters.ts";
import { switchFeaturesOn } from "../../outside/settings.ts";
import { signIn } from "../../test-client.ts";
import { applications } from "../applications.ts";

test("what an act sends through a form of the event becomes an application, which Orin reads", async () => {
  const { app, world, get } = signIn();
  switchFeaturesOn(world);
  const { title, fields, routing } = STARTERS.find(({ key }) => key === "act")!;
  const form = { ...FORM_DEFAULTS, eventId: "101", version: 1, slug: "play", title, routing };
  forms(world).create({ ...form, fields: [{ attributes: { fields } }] });
  const answers = {
    act_name: "Low Tide",
    contact_name: "Ada King",
    email: "ada@example.com",
    pitch: "A harp, slowly.",
  };
  const links = "https://lowtide.example https://other.example";
  await app.request("/_outside/shop/form/play", {
    method: "POST",
    body: new URLSearchParams({ ...answers, genre: "Folk", links }),
  });
  world.clock.advance(10 * SECOND);
  const added = applications(world).all().at(-1)!;
  expect(added).toMatchObject({ kind: "act", title: "Low Tide", speaker_name: "Ada King", status: "submitted" });
  expect(added.answers).toEqual([{ question: "Genre", answer: "Folk" }]);
  expect(Object.values(added.speaker_links)).toEqual(links.split(" "));
  expect(added.orin?.status).toBe("ready");
  expect((await get("event/101/application-review")).data.forms).toMatchObject([{ title, answers: 1 }]);
});
