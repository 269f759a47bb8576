/*
 * Runs the team slices through a real store: invitations go in by the local actions, members by a
 * plain action with a deserialized answer, and `selectTeam` reads both back. Importing the state
 * module is also what adds the slices to the store's reducer.
 */
import { expect, test } from "vitest";
import { deserializeJsonApi } from "../api/json-api";
import { createStore } from "../store/store";
import { ADD_BRAND_TEAM_INVITATION_LOCAL, ADD_EVENT_TEAM_INVITATION_LOCAL, selectTeam } from "./team-state";

test.each([
  ["event", ADD_EVENT_TEAM_INVITATION_LOCAL, { eventId: 5 }, [" Ann@X.example ", "bo@x.example"]],
  [
    "brand",
    ADD_BRAND_TEAM_INVITATION_LOCAL,
    { manufacturerId: 10 },
    [" Ann@X.example ", "bo@x.example", "ann@x.example"],
  ],
] as const)("inviting somebody again to the team of a %s", async (scope, invite, id, emails) => {
  const store = createStore();
  await store.dispatch(invite({ attributes: { emails: ["bo@x.example", "ann@x.example"], role: "staff", ...id } }));
  // The address differs from the earlier one in case and spaces only. On an event it still
  // replaces that one, leaving two rows, while a brand keeps all three; either way it's listed as
  // typed.
  await store.dispatch(invite({ attributes: { emails: [" Ann@X.example "], role: "admin", ...id } }));
  const { invitations = [] } = selectTeam(store.getState(), scope);
  expect(invitations.map(({ email }) => email)).toEqual(emails);
  // Only the scope's own id is filled from the values; the others, such as `tourId` here, are 0.
  expect(invitations[0]).toMatchObject({ id: null, status: "pending", role: "admin", scope, tourId: 0, ...id });
});

test("a person is a member once in each scope, by their first permission there", () => {
  const permission = (id: string, scope: string, role: string) => ({
    id,
    type: "permission",
    attributes: { scope, role },
  });
  const data = [
    permission("7", "event", "staff"),
    permission("8", "event", "admin"),
    permission("9", "brand", "promoter"),
  ];
  // The customer's own `role` must lose to the permission's: the member below is "staff" and not
  // "buyer".
  const ann = {
    id: "1",
    type: "customer",
    attributes: { firstName: "Ann", role: "buyer" },
    relationships: { permissions: { data } },
  };
  const store = createStore();
  // Reducers match on the type's text, so a plain object does for the action that the team page
  // would dispatch.
  store.dispatch({ type: "FETCH_EVENT_TEAM_MEMBERS_SUCCESS", payload: deserializeJsonApi({ data: [ann] }) });
  expect(selectTeam(store.getState(), "event")).toMatchObject({
    eventMembers: [{ id: "7", customerId: "1", firstName: "Ann", role: "staff" }],
    brandMembers: [{ id: "9", role: "promoter" }],
    tourMembers: [],
  });
});
