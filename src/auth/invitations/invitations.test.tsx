import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { inviteToTeam } from "../../../local-api/auth/team-invitations";
import { USERS } from "../../../local-api/seed";
import { World } from "../../../local-api/world";

test("whoever accepts an invitation to a brand goes on, though the answer names no event", async () => {
  const world = new World();
  const { email } = USERS.promoter;
  const link = inviteToTeam(world, { resourceType: "brand", resourceId: "11", role: "admin", email });
  const { answerWith } = await openScreen(link, { as: USERS.promoter, world });
  answerWith("team-invitations/accept", { message: "Invitation accepted" });
  await press(/^(Accept|Join)/);
  await waitFor(() => expect(location.pathname).toBe("/events"));
});

test("whoever accepts after their session has ended is asked to sign in, and no longer counts as signed in", async () => {
  const world = new World();
  const { email } = USERS.promoter;
  const link = inviteToTeam(world, { resourceType: "brand", resourceId: "11", role: "admin", email });
  await openScreen(link, { as: USERS.promoter, world });
  await screen.findByRole("button", { name: /^(Accept|Join)/ });
  for (const { id } of world.sessions.all()) world.sessions.remove(id);
  await press(/^(Accept|Join)/);
  await screen.findByRole("link", { name: "Sign in to accept" });
  expect(screen.queryByText(/^You are signed in as/)).toBeNull();
});
