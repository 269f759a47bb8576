import { expect, test } from "vitest";
import { signIn, startShell } from "./test-shell";

test("an organiser signs in and sees their events in a tab", async () => {
  const shell = await startShell();
  const tab = await shell.tab();
  await signIn(tab);
  expect(tab.contents.getURL()).toMatch(/^ze-rariravo:\/\/-\//);
});
