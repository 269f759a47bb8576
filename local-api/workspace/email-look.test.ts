import { expect, test } from "vitest";
import { messagesOf } from "../outside/messages.ts";
import { signIn } from "../test-client.ts";
import { sendEventEmail } from "./email-look.ts";

test("emails have the words that the team has written, in whichever language, also after a colleague's new colour", async () => {
  const { world, ...owner } = signIn();
  await owner.put("event/101/email-look", { language: "en", accent_colour: "#112233" });
  await owner.put("event/101/email-look", { language: "de", footer: "Brauerei Huber GmbH" });
  sendEventEmail(world, "101", { to: "trader@stall.example", subject: "Aufbau", text: "Ab 8 Uhr" });
  expect((await owner.get("event/101/email-look?language=en")).data.footer).toBe("Brauerei Huber GmbH");
  const { styled } = messagesOf(world).all().at(-1)!;
  expect(styled).toContain("Brauerei Huber GmbH");
  expect(styled).toContain("#112233");
});
