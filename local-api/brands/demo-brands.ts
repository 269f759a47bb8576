import { slugOf } from "../names.ts";
import { USERS } from "../seed.ts";
import { joinTeam } from "../teams.ts";
import type { BrandRow, World } from "../world.ts";

const brandNamed = (displayName: string, more: Partial<BrandRow> = {}) => ({
  displayName,
  slug: slugOf(displayName),
  country: "uk",
  currency: "GBP",
  imageURL: null,
  ...more,
});

/** Gives the demo account sub-brands, one of them in a country that Xendit serves, and a brand on whose social media alone it works. */
export function addDemoBrands(world: World): void {
  const contacts = { externalSupportEmail: "help@lanternhall.example", internalSupportEmail: USERS.owner.email };
  world.brands.change("11", contacts);
  world.brands.add({ id: "12", ...brandNamed("Lantern Comedy Club", { parentId: "10", ...contacts }) });
  world.brands.add({ id: "13", ...brandNamed("Northlight Winter", { parentId: "11", exclusive: true, ...contacts }) });
  world.brands.add({ id: "14", ...brandNamed("Harbour Radio", { flagEnableSocial: true, socialEarlyAccess: true }) });
  world.brands.add({ id: "15", ...brandNamed("Lantern Manila", { parentId: "10", country: "ph", ...contacts }) });
  joinTeam(world, USERS.admin.id, "brand", "14", "owner");
  joinTeam(world, USERS.owner.id, "brand", "14", "curator").worksOnSocial = true;
}

/** More brands than a list reaches: sub-brands of the given brand, or else for the platform's staff alone. */
export function addManyBrands(world: World, count: number, parentId?: string): void {
  for (let number = 1; number <= count; number += 1)
    world.brands.create(brandNamed(`Promoter ${number}`, { parentId }));
}

export function addManyMembers(world: World, count: number, brandId: string): void {
  for (let number = 1; number <= count; number += 1) {
    const id = `crew-${number}`;
    world.users.add({ ...USERS.doorStaff, id, firstName: "Crew", lastName: `${number}`, email: `${id}@door.example` });
    joinTeam(world, id, "brand", brandId, "staff");
  }
}
