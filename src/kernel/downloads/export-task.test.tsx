/*
 * Follows export tasks through the real client code: reading a task and its status, fetching its
 * download address, and remembering its id in the browser. The first test runs against the local
 * API with a world whose clock is moved by hand, the others on single answers or on storage alone.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook } from "@testing-library/react";
import type { ReactNode } from "react";
import { expect, test, vi } from "vitest";
import { queueExport } from "../../../local-api/kernel/export-tasks";
import { createApi } from "../../../local-api/server";
import { World } from "../../../local-api/world";
import { SESSION_COOKIE, setCookie } from "../api/cookies";
import {
  downloadErrorKind,
  fetchExportTask,
  isTaskCheckRefused,
  isTaskFinished,
  startedTaskOf,
  taskDownloadAction,
  useExportTaskDownload,
} from "./export-task";
import { useStoredExportTask } from "./useStoredExportTask";

test("an export is followed to its file, by nobody but the user who started it", async () => {
  const world = new World();
  const api = createApi(world);
  // Requests are handed to the API in memory. It needs a full address, so relative ones are
  // resolved against the page's.
  vi.stubGlobal("fetch", (address: string, request: RequestInit) =>
    api.request(new URL(address, location.href).href, request),
  );
  // The cookie decides whose requests follow, so calling this again changes the user in the middle
  // of the test.
  const signIn = (userId: string) =>
    setCookie(SESSION_COOKIE, world.sessions.create({ userId, pendingTwoFactor: false }).id);
  const client = new QueryClient();
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={client}>{children}</QueryClientProvider>
  );
  const { mutateAsync: download } = renderHook(useExportTaskDownload, { wrapper }).result.current;
  const taskId = queueExport(world, { userId: "1", type: "guests", file: new File(["Ann"], "guests.csv"), summary: 5 });

  signIn("1");
  let task = await fetchExportTask(taskId, String);
  expect(taskDownloadAction(task)).toBeUndefined();
  // The export gets ready by the world's clock, not by real time: before this step it has no
  // download action.
  world.clock.advance(2000);
  task = await fetchExportTask(taskId, String);
  expect(isTaskFinished(task)).toBe(true);
  // The summary was queued as the number 5; String, passed as its reader, makes it "5".
  expect(taskDownloadAction(task)).toMatchObject({ id: "file", summary: "5" });
  const address = await download({ taskId, actionId: "file" });
  expect(await (await api.request(address)).text()).toBe("Ann");

  signIn("3");
  // The catch turns a refusal into true. Had the task been readable, the task itself would be
  // compared with true and the test would fail.
  expect(await fetchExportTask(taskId).catch(isTaskCheckRefused)).toBe(true);
  expect(await download({ taskId, actionId: "file" }).catch(downloadErrorKind)).toEqual({ kind: "notYours" });
});

// The id may be called task_id or id, and may lie in a data envelope or not. Where both names are
// present, task_id wins: 7, not 1. A number comes out as text.
test.each([{ data: { task_id: 7, id: 1 } }, { data: { id: 7 } }, { id: "7", type: "export" }])(
  "the answer %j has started the task 7",
  (data) => expect(startedTaskOf({ data })).toBe("7"),
);

// Only ends are known by their words, in either case of letters; "preparing" matches none of them
// and so counts as running.
test.each([
  ["preparing", "running"],
  ["Finished", "completed"],
  ["cancelled", "failed"],
])("a task that is %s counts as %s", async (status, known) => {
  vi.stubGlobal("fetch", async () => Response.json({ data: { type: "task", id: 7, attributes: { status } } }));
  expect(await fetchExportTask("7")).toMatchObject({ id: "7", status: known });
});

test("the followed task outlives a reload, and stays with its own key", () => {
  const page = renderHook(useStoredExportTask, { initialProps: "brand:10" });
  const { remember } = page.result.current;
  page.rerender("brand:11");
  // This function was made for brand:10, so it writes under that key and must leave the page, now
  // on brand:11, without a task.
  act(() => remember("7"));
  expect(page.result.current.taskId).toBeNull();

  const reloaded = renderHook(useStoredExportTask, { initialProps: "brand:10" });
  // Forgetting empties the storage but not the state: this page still shows 7, while the next one
  // to mount finds nothing.
  reloaded.result.current.forgetStored();
  expect(reloaded.result.current.taskId).toBe("7");
  expect(renderHook(useStoredExportTask, { initialProps: "brand:10" }).result.current.taskId).toBeNull();
});
