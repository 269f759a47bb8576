/*
 * Mounts the sign-up form with an empty e-mail and the auth texts, then checks that its two legal
 * links lead to the addresses held in the configuration.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { appConfig } from "@/kernel/config";
import { showPiece } from "@/test/piece";
import { AccountForm, type AccountValues } from "./AccountForm";

test("what a new account agrees to can be read first", async () => {
  await showPiece(<AccountForm initialValues={{ email: "" } as AccountValues} onSubmit={async () => {}} />, {
    catalogues: ["auth"],
  });
  // Finding the link by role waits for it to appear.
  const addressOf = async (name: string) => (await screen.findByRole("link", { name })).getAttribute("href");
  expect(await addressOf("terms")).toBe(appConfig.TERMS_URL);
  expect(await addressOf("privacy policy")).toBe(appConfig.PRIVACY_URL);
});
