import { expect, test } from "vitest";
import type { Event, EventSelf } from "@/kernel/events/event";
import { testUser } from "@/test/users";
import { may } from "./rights";
import { workspaceRoleOf } from "./workspace-role";

const staff = testUser({ ksStaff: true, ksRole: "ks_support" });

test.each<[Partial<EventSelf>, string | undefined, boolean, boolean]>([
  [{ role: "owner", workspaceRole: "crew" }, "admin", true, true],
  [{ role: "producer" }, "producer", true, true],
  [{ role: "staff", workspaceRole: "finance" }, "finance", true, true],
  [{ role: "staff", workspaceRole: "juggler", isShowCaller: false }, undefined, false, false],
  // Whether they call cues is in a list of their own then.
  [{ role: "staff", workspaceRole: null }, undefined, false, true],
  [{ role: "limited_support", workspaceRole: null, isShowCaller: true }, undefined, false, true],
  // The server says whether they work there.
  [{ role: "stats" }, "finance", true, true],
  [{}, undefined, false, false],
])("%o is %s in the workspace", (self, role, mayEnter, mayCallCues) => {
  const viewer = { user: testUser(), event: { self } as Event };
  expect(workspaceRoleOf(viewer)).toBe(role);
  expect(may(viewer, "event.workspace")).toBe(mayEnter);
  expect(may(viewer, "event.callCues")).toBe(mayCallCues);
});

test("the platform's staff lead any workspace, but where they were given a role", () => {
  expect(workspaceRoleOf({ user: staff, event: {} as Event })).toBe("admin");
  expect(
    workspaceRoleOf({ user: staff, event: { self: { id: "1", role: "stats", workspaceRole: null } } as Event }),
  ).toBeUndefined();
});
