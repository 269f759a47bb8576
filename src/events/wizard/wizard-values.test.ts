/*
 * Takes a partial event through toWizardValues and back out through toEventPayload, so a picture
 * name that is read but not written again, or the reverse, shows up as a missing attribute.
 */
import { expect, it } from "vitest";
import { toEventPayload } from "./create/event-payload";
import { toWizardValues } from "./wizard-values";

it("keeps a draft's pictures, whichever of their names the record holds them under", () => {
  const values = toWizardValues({ backgroundImage: "/hall.png", titleReplacementImageSvg: "/logo.svg" });
  expect(values).toMatchObject({ autoBackground: false, transparentLogo: true });
  expect(toEventPayload({ values, currencyCode: "GBP", slugSeed: "", isDraft: true }).attributes).toMatchObject({
    backgroundURL: "/hall.png",
    backgroundImage: "/hall.png",
    titleReplacementImage: "/logo.svg",
  });
});
