/*
 * Checks which texts pass as a shop's address and where a returned state may lead.
 */
import { expect, test } from "vitest";
import { isShopAddress, readState } from "./shopify";

test.each([
  ["lantern", true],
  ["HTTPS://lantern.example", true],
  ["http://", false],
  ["two words", false],
])("%s is a shop's address: %s", (address, isGood) => expect(isShopAddress(address)).toBe(isGood));

test.each([
  [{ path: "/brand/10/details" }, "/brand/10/details#shopify"],
  [{ path: "//elsewhere.example" }, "/brand/10/details#shopify"],
  [{ id: "../../events/101" }, undefined],
  [{ shopifyType: "event" }, undefined],
])("the returned state %o leads to %s", (state, back) => {
  // Each case overrides part of a good state for brand 10; a rejected state is null, which `?.`
  // turns into undefined.
  expect(readState("brand", JSON.stringify({ shopifyType: "brand", id: 10, ...state }))?.back).toBe(back);
});
