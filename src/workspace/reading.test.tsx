/*
 * Tests the hooks and queries that read an event's data, without drawing a screen. Most run a hook
 * inside event 103 against a local API, with data put in beforehand, while the first stubs `fetch`
 * to control the paging exactly. They share the app's own `queryClient`, which is emptied after
 * each test so that no rows carry over. Since hooks load in the background, results are awaited
 * before they are checked.
 */
import { QueryClientProvider, useQuery } from "@tanstack/react-query";
import { renderHook, waitFor } from "@testing-library/react";
import type { ReactNode } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { documents } from "@/artists/documents";
import { stages } from "@/artists/stages";
import { SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { queryClient } from "@/kernel/cache/query-client";
import type { Event } from "@/kernel/events/event";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";
import { connectLocalApi } from "@/test/network";
import { loadTexts } from "@/test/texts";
import { documents as documentTable } from "../../local-api/artists/documents.ts";
import { USERS } from "../../local-api/seed.ts";
import { signIn, type Client } from "../../local-api/test-client.ts";
import { World } from "../../local-api/world.ts";
import { collectionQuery } from "./collection-rows";
import { useDocumentFiling } from "./document-filing";
import { taskDetails } from "./tasks/task-details";
import { useCollection } from "./useCollection";
import { useNotes } from "./notes/useNotes";
import { useSubjectNames } from "./useSubjectNames";

// Awaited before any test is run, as texts that load later could change a result midway.
await loadTexts(["eventManagement"]);
afterEach(() => queryClient.clear());

/**
 * The order matters: the data is written first, then the network is connected and the session
 * cookie set, and only then is the hook rendered. Its first read thus finds everything in place
 * and is signed in as the owner.
 */
async function inEvent<Result>(prepare: (api: Client) => unknown, hook: () => Result) {
  const world = new World();
  await prepare(signIn(USERS.owner, world));
  const network = connectLocalApi(world);
  setCookie(SESSION_COOKIE, world.sessions.create({ userId: USERS.owner.id, pendingTwoFactor: false }).id);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>
      <OpenEventContext value={{ id: "103" } as Event}>{children}</OpenEventContext>
    </QueryClientProvider>
  );
  const { result } = renderHook(hook, { wrapper });
  return { ...network, result };
}

test("a list that should come whole is read on where the server gives only a part of it", async () => {
  const rows = ["1", "2", "3", "4", "5"].map((id) => ({ id, name: `Stage ${id}` }));
  const serve = async (address: string) => {
    // A missing offset reads as null, which `Number` turns into 0, so a first request without one
    // starts at the beginning.
    const from = Number(new URL(address, location.href).searchParams.get("offset"));
    // Two rows at a time out of five: offsets 0 and 2 say that there is more, and offset 4 gives
    // the last row and ends the reading.
    return Response.json({ data: rows.slice(from, from + 2), meta: { has_more: from + 2 < rows.length } });
  };
  vi.stubGlobal("fetch", serve);
  expect(await queryClient.fetchQuery(collectionQuery(stages, "103"))).toMatchObject(rows);
});

test("all documents are read, though the server gives a hundred at a time, and a first filing keeps their place", async () => {
  // With 150 documents, one answer of a hundred can't hold them all. The ids are numeric, 9001 to
  // 9150, because filing sends them as numbers.
  const addRiders = ({ world }: Client) => {
    const [sample] = documentTable(world).all();
    for (let n = 1; n <= 150; n += 1)
      documentTable(world).add({ ...sample!, id: String(9000 + n), eventId: "103", title: `Rider ${n}.pdf` });
  };
  const { result, sent } = await inEvent(addRiders, () => ({ list: useCollection(documents), ...useDocumentFiling() }));
  await waitFor(() => expect(result.current.list.rows).toHaveLength(150));

  // The last row, which only a second read can have brought. It has no filing yet, so the one made
  // here has to take over its module.
  const rider = { ...result.current.list.rows[149]!, module: "technical" as const };
  await result.current.fileDocument(rider, { archived: true });
  expect(sent("POST /api/event/103/document-subjects")).toEqual([
    expect.objectContaining({ document_id: Number(rider.id), section_key: "technical", archived: true }),
  ]);
  await waitFor(() => expect(result.current.filed([rider])).toMatchObject([{ module: "technical", archived: true }]));
});

test("names are read for the kinds that are in use only", async () => {
  const { result, sent } = await inEvent(
    (api) => api.post("event/103/stages", { name: "Harbour", capacity: 9 }),
    () => useSubjectNames(["stage", "event"]),
  );
  await waitFor(() => expect(result.current.lookups.stages).toHaveLength(1));
  const stageId = result.current.lookups.stages![0]!.id;
  expect(result.current.nameOf({ type: "stage", stageId })).toBe("Harbour");
  expect(result.current.nameOf({ type: "event" })).toBeUndefined();
  // Only the kinds passed to the hook may cause a request, and crew isn't among them.
  expect(sent("GET /api/event/103/crew")).toEqual([]);
});

test("notes name their writers, and a task's comments stand by themselves", async () => {
  // Filled in while the data is prepared. The hook's function reads it only when rendered, by
  // which time the id is known.
  let taskId = "";
  const { result } = await inEvent(
    async (api) => {
      await api.post("event/103/notes", { body: "Curfew at 11" });
      taskId = String((await api.post("event/103/tasks", { title: "Tell the bands" })).data.id);
      await api.post(`event/103/tasks/${taskId}/comments`, { body_md: "On it" });
    },
    () => ({ notes: useNotes(), comments: useQuery(taskDetails.comments("103", taskId)) }),
  );
  const author = "Mara Lindqvist";
  // Matching an array also checks its length, so exactly one note may be there: the task's comment
  // must not appear among the notes.
  await waitFor(() => expect(result.current.notes.rows).toMatchObject([{ author, editedBy: undefined }]));
  await waitFor(() => expect(result.current.comments.data).toMatchObject([{ bodyMd: "On it", customerName: author }]));
});
