import { QueryObserver } from "@tanstack/react-query";
import { expect, test } from "vitest";
import { queryClient } from "./query-client";
import { refresh } from "./refresh";

test("what changes while a list is read for the first time is on it too", async () => {
  const answers: ((rows: string[]) => void)[] = [];
  const queryFn = () => new Promise<string[]>((resolve) => void answers.push(resolve));
  const list = new QueryObserver(queryClient, { queryKey: ["event", "101", "advances"], queryFn });
  const stop = list.subscribe(() => {});
  const refreshed = refresh({ path: "event/101/advances" });
  answers[0]!([]);
  await expect.poll(() => answers.length).toBe(2);
  answers[1]!(["Paper Comets"]);
  await refreshed;
  expect(list.getCurrentResult().data).toEqual(["Paper Comets"]);
  stop();
});
