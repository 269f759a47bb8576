import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";

test.each([
  ["verified", false],
  ["unverified", true],
])(
  "the summary tells a %s user of the identity check: %s; its prices say that they include fees",
  async (status, isTold) => {
    const world = new World();
    Object.assign(world.users.find(USERS.owner.id)!, { verifyInfo: { status } });
    world.events.change("101", { status: "unpublished", flagIsStripeConnected: false });
    await openScreen("/event/101/details", { world });
    await press(/^Publish/);
    const dialog = within(await findDialog());
    await screen.findAllByRole("columnheader", { name: "Price (incl. fees)" });
    expect(!!dialog.queryByRole("link", { name: "Verify your identity" })).toBe(isTold);
  },
);
