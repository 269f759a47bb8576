/*
 * Keeps which walkthroughs a user has seen, in a table held per world. One route stores a mark,
 * the other lists the caller's marks, and both take the user from userOf, not from the body.
 */
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { table } from "../table.ts";

interface SeenRow {
  id: string;
  userId: string;
  walkthroughId: string;
}

const seen = table<SeenRow>();

export function addWalkthroughRoutes({ app, world }: Api): void {
  app.get("/api/me/walkthroughs", (c) => {
    const { id } = userOf(c, world);
    const rows = seen(world).all(({ userId }) => userId === id);
    return c.json({ data: { seen: rows.map((row) => row.walkthroughId) } });
  });

  app.post("/api/me/walkthroughs/seen", async (c) => {
    const { id: userId } = userOf(c, world);
    const { walkthrough_id: walkthroughId } = await readAttributes(c);
    if (typeof walkthroughId !== "string" || walkthroughId === "")
      throw new Refusal(422, "Validation failed", { fields: { walkthrough_id: "Required" } });
    // The id joins both parts, as in "7:dashboard-home-v1", so a repeated mark names the same row.
    seen(world).add({ id: `${userId}:${walkthroughId}`, userId, walkthroughId });
    return c.body(null, 204);
  });
}
