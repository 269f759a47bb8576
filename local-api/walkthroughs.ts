/*
 * Keeps, for each user, the walkthroughs they have marked as seen, and gives back their ids.
 */
import { readAttributes, Refusal } from "./answers.ts";
import { userOf, type Api } from "./api.ts";

interface SeenRow {
  id: string;
  userId: string;
  walkthroughId: string;
}

export function addWalkthroughRoutes({ app, world }: Api): void {
  const seen = world.collection<SeenRow>("seenWalkthroughs");

  app.get("/api/me/walkthroughs", (c) => {
    const { id } = userOf(c, world);
    const rows = seen.all(({ userId }) => userId === id);
    return c.json({ data: { seen: rows.map((row) => row.walkthroughId) } });
  });

  app.post("/api/me/walkthroughs/seen", async (c) => {
    const { id: userId } = userOf(c, world);
    const { walkthrough_id: walkthroughId } = await readAttributes(c);
    // The body can hold anything, so a missing, empty or non-string id is refused before a row is
    // stored.
    if (typeof walkthroughId !== "string" || walkthroughId === "")
      throw new Refusal(422, "Validation failed", { fields: { walkthrough_id: "Required" } });
    // The same user and walkthrough make the same id: "7" and "intro" give "7:intro".
    seen.add({ id: `${userId}:${walkthroughId}`, userId, walkthroughId });
    return c.body(null, 204);
  });
}
