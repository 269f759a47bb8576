/*
 * Follows an invitation from its link to the screen or address where the person ends up. Each test
 * builds its own world, puts an invitation in it, opens the link as a user or a visitor, and then
 * waits for the outcome. Replaced answers are set after the screen has opened and before the
 * button is pressed, so that the acceptance meets them.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, openScreen, press } from "@/test/screen";
import { inviteToTeam } from "../../../local-api/auth/team-invitations";
import { USERS } from "../../../local-api/seed";
import { World } from "../../../local-api/world";

test("whoever accepts an invitation to a brand goes on, though the answer names no event", async () => {
  const world = new World();
  const { email } = USERS.promoter;
  const link = inviteToTeam(world, { resourceType: "brand", resourceId: "11", role: "admin", email });
  const { answerWith } = await openScreen(link, { as: USERS.promoter, world });
  // This answer has a message but no data, so there is no event id to read.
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
  // The sessions go only once the button is there: the page has to have taken the person for
  // signed in, so that the press is what finds the session ended.
  for (const { id } of world.sessions.all()) world.sessions.remove(id);
  await press(/^(Accept|Join)/);
  await screen.findByRole("link", { name: "Sign in to accept" });
  expect(screen.queryByText(/^You are signed in as/)).toBeNull();
});

test("whoever creates their account with an invitation hears that they have joined, also where nobody can sign them in", async () => {
  const world = new World();
  const email = "noor@newcomers.example";
  const link = inviteToTeam(world, { resourceType: "event", resourceId: "102", role: "admin", email });
  const { answerWith } = await openScreen(link, { as: "visitor", world });
  // The answer reports an event, but a session cookie has to come from the sign-in that follows.
  // Without one, useAcceptInvitation leaves for /signin with the notice expected below.
  answerWith("team-invitations/accept", { data: { event_id: 102 } });
  await fill({
    "First name": "Noor",
    "Last name": "Haddad",
    Password: "long enough",
    "Confirm password": "long enough",
  });
  await press("Create account and join");
  await screen.findByText("Your account is ready, and you have joined your team. Sign in to continue.");
  expect(location.pathname).toBe("/signin");
});
