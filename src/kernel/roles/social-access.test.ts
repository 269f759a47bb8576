import { afterEach, expect, test } from "vitest";
import { testUser } from "@/test/users";
import type { Brand } from "../brands/brand";
import { appConfig } from "../config";
import { may } from "./rights";
import { getBrandDestination } from "./social-access";
import { SOCIAL_SECTIONS } from "./social-sections";

const brand = (standing: Partial<Brand>) => ({ ...standing, id: "7" }) as Brand;
const member = (socialRole: string, more: Partial<Brand> = {}) => brand({ socialRole, hasSocialAccess: true, ...more });

afterEach(() => void (appConfig.ROLLOUT_FLAGS_OFF = ""));

test.each([
  ["an owner", brand({ isOwner: true }), 19, "/brand/7/details"],
  ["an owner with a social role", member("stats", { isOwner: true }), 19, "/brand/7/details"],
  ["support", member("support"), 7, "/brand/7/social/work"],
  ["limited stats", member("limited_stats"), 1, "/brand/7/social/fans"],
  ["an inactive role", member("support", { hasSocialAccess: false }), 0, "/brands"],
  ["an unknown role", member("viewer"), 0, "/brands"],
  ["a brand whose social media are closed", brand({ isOwner: true, flagEnableSocial: false }), 0, "/brand/7/details"],
])("the sections and the landing page of %s", (_, on, count, landing) => {
  const opened = SOCIAL_SECTIONS.filter((section) => may({ user: testUser(), brand: on }, `brand.social.${section}`));
  expect([opened.length, getBrandDestination(on)]).toEqual([count, landing]);
});

test("before the rollout, staff and brands with early access have it", () => {
  appConfig.ROLLOUT_FLAGS_OFF = "social";
  const owner = { user: testUser(), brand: brand({ isOwner: true }) };
  expect(may(owner, "brand.social")).toBe(false);
  expect(may({ ...owner, brand: brand({ isOwner: true, socialEarlyAccess: true }) }, "brand.social")).toBe(true);
  expect(may({ ...owner, user: testUser({ ksStaff: true }) }, "brand.social.fans")).toBe(true);
});
