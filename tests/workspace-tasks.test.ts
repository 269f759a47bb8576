/*
 * Lets two signed-in colleagues watch the same crowded task board, while one of them moves a card
 * by mouse and another by keyboard. Each move is checked on the mover's page and in the server's
 * data, and the first also on the colleague's page, which is never reloaded.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, test, vi } from "vitest";
import { USERS } from "../local-api/seed.ts";
import { taskFields, tasks } from "../local-api/workspace/tasks.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 120_000 });

const BOARD = "/event/101/management/tasks?view=board";
const STATUSES = ["todo", "in_progress", "blocked", "done"];
const patiently = { timeout: 20_000 };

const dashboard = useDashboard({
  seed(world) {
    const made = { version: 1, created_at: "2026-01-01T00:00:00Z", updated_at: "2026-01-01T00:00:00Z" };
    for (let number = 1; number <= 280; number++)
      tasks(world).create({
        ...structuredClone(taskFields),
        ...made,
        eventId: "101",
        title: `Check radio ${number}`,
        status: STATUSES[number % 3]!,
      });
  },
});
afterEach(() => expect(dashboard.problems).toEqual([]));

const column = (page: Page, name: string) => page.getByRole("list", { name, exact: true });
const card = (page: Page, title: string) => page.getByRole("listitem").filter({ hasText: title });
/**
 * Needs the full title, while `card` is content with a part of it.
 */
const statusOf = (title: string) => tasks(dashboard.server.world).all((task) => task.title === title)[0]?.status;

test("among 300 tasks, cards move by mouse and by keyboard, and a colleague sees it", async () => {
  const mara = await dashboard.openSignedIn(BOARD);
  const callum = await dashboard.openSignedIn(BOARD, { email: USERS.producer.email });
  await card(callum, "Confirm the fire marshal").waitFor();

  await card(mara, "Confirm the fire marshal").hover();
  const target = (await column(mara, "In progress").boundingBox())!;
  await mara.mouse.down();
  // Moves in small steps, as a drag is followed through the moves in between.
  await mara.mouse.move(target.x + 80, target.y + 90, { steps: 12 });
  await mara.mouse.up();
  await column(mara, "In progress").getByText("Confirm the fire marshal").waitFor();
  await column(callum, "In progress").getByText("Confirm the fire marshal").waitFor();
  expect(statusOf("Confirm the fire marshal for the opening night")).toBe("in_progress");

  await mara.getByRole("button", { name: /reorder: Walk the site/ }).press("Space");
  // Reads what the board announces to screen readers, the only sign of where a lifted card is.
  const place = async () => (await mara.getByRole("status").allTextContents()).join();
  await expect.poll(place, patiently).toContain("Walk the site");
  await expect
    .poll(
      async () => {
        // Presses again only while the card hasn't arrived; one press too many would carry it past
        // the column.
        if (!(await place()).includes("In progress")) await mara.keyboard.press("ArrowRight");
        return place();
      },
      { ...patiently, interval: 400 },
    )
    .toContain("In progress");
  await mara.keyboard.press("Space");
  await column(mara, "In progress").getByText("Walk the site").waitFor();
  await expect.poll(() => statusOf("Walk the site with the fire service"), patiently).toBe("in_progress");
});
