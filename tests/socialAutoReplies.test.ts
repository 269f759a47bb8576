/*
 * Follows an auto-reply from both ends: the owner sets it up from a template in one page, and a
 * fan comments, receives the message and buys tickets in another. The two sides meet through the
 * local server, whose clock is moved on by hand. At the end the owner's results must show the fan
 * and both tickets.
 */
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("an auto-reply made from a template for chosen posts answers a fan there, who buys through its link", async () => {
  const { url, world } = dashboard.server;
  const page = await dashboard.openSignedIn("/brand/10/social/workflows?event_id=101");
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
  await press("Set up Ticket link");
  await page.getByLabel("Name").fill("Lanterns");
  await page.getByLabel("Trigger words").fill("lantern");
  await page.getByLabel("Trigger words").press("Enter");
  await page.getByRole("radio", { name: "Posts you choose" }).check();
  await page
    .getByRole("checkbox", { name: /^A first look at the lantern tunnel/ })
    .first()
    .check();
  await press("Next");
  const message = page.getByRole("textbox", { name: /^Message/ }).first();
  await message.fill("Here you are, friend");
  // Selects the last word, friend, so that the First name button replaces it. The typing that
  // follows needs the caret to be back in the field, right after the placeholder.
  await message.press("Shift+Control+ArrowLeft");
  await press("First name");
  await expect.poll(() => message.inputValue()).toBe("Here you are, {first_name}");
  await page.keyboard.type(": {link}");
  await press("Review");
  await press("Save and turn on");
  await page.getByText("Auto-reply is on. Fans get answers straight away.").waitFor();

  const fan = await dashboard.open("/_outside/social/1?fan=robin.new");
  const post = fan.locator("article", { hasText: "A first look at the lantern tunnel." }).first();
  await post.getByLabel("Comment").fill("Which lantern is that?");
  await post.getByRole("button", { name: "Comment" }).click();
  // Moves the world's clock on instead of waiting; the reload then fetches the reply.
  world.clock.advance(3000);
  await fan.reload();
  const sent = await fan.getByText("Here you are, @robin.new:").textContent();
  await fan.goto(`${url}${/\/_outside\/s\/\w+/.exec(sent!)![0]}`);
  await fan.getByLabel(/email/i).fill("robin@post.example");
  await fan.locator("input[name=tickets-202]").fill("2");
  await fan.getByRole("button", { name: /buy/i }).click();

  await page
    .getByRole("row", { name: /^Lanterns/ })
    .getByText("Lanterns")
    .click();
  const results = page.getByRole("region", { name: "Auto-reply results" });
  // textContent joins neighbouring elements without a space, hence 1People and 2Tickets.
  await expect.poll(() => results.textContent()).toMatch(/1People answered.*2Tickets sold/);
  await page.getByRole("dialog").getByText("Which lantern is that?").waitFor();
  expect(dashboard.problems).toEqual([]);
});
