/*
 * Loads the partner platform's users in pages and switches the curator role of one of them. A
 * change is sent as the complete list of roles, so `toggleCurator` first fetches the user again
 * and builds the new list on the roles found there. `usersQuery` serves both the page's list and
 * that second look.
 */
import { apiClient } from "@/kernel/api/api-client";
import { field, id, list, parse, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { currentOf } from "@/kernel/lists/current-of";
import { formatRegion } from "@/kernel/places/countries";

const CURATOR = "curator";
const Region = record({ city: text, state: text, country: text });

/**
 * `region` may arrive as a string or as an object with city, state and country. Both go through
 * `formatRegion`, so the card has one kind of value to show.
 */
const PlatformCustomer = record({
  id,
  firstName: text,
  lastName: text,
  email: text,
  username: text,
  region: field((region) => formatRegion(typeof region === "string" ? region : parse(Region, region))),
  image: text,
  shortBio: text,
  /** The user's roles on the partner's platform. */
  vlRoles: list(text),
});
export type PlatformCustomer = Infer<typeof PlatformCustomer>;

export const USERS_PATH = "customers";

/** Everybody who matches a search; without one, the curators. */
export const usersQuery = pagedQuery({
  path: USERS_PATH,
  of: PlatformCustomer,
  names: { search: "search_query" },
  // Works on the API's names, so it has to test `search_query`, not `search`. An empty search
  // counts as none.
  toParams: (params) => (params.search_query ? params : { ...params, vl_role: CURATOR }),
});

export const isCurator = ({ vlRoles }: PlatformCustomer): boolean => vlRoles.includes(CURATOR);

/**
 * Whether the role is given or taken depends on the user as shown on the card, so the click does
 * what the button said even if the role has changed since. The other roles come from the fresh
 * record: if that now holds "editor" and the card shows no curator, the list sent is "editor",
 * "curator".
 */
export async function toggleCurator(user: PlatformCustomer) {
  const search = user.email || user.username;
  // The user is looked up by search, within the first 25 matches, and `currentOf` picks the row
  // from them. The signal is one that nothing aborts, because this fetch has no query around it to
  // cancel it.
  const { rows } = await usersQuery.fetchPage({ page: 1, pageSize: 25, search }, new AbortController().signal);
  // With the other roles that the user has by now.
  const others = currentOf(rows, user).vlRoles.filter((role) => role !== CURATOR);
  // `others` has already lost the curator role, so adding it here can't put it in the list twice.
  const vlRoles = isCurator(user) ? others : [...others, CURATOR];
  return apiClient.patch(`${USERS_PATH}/${user.id}/`, { data: { attributes: { vlRoles } } });
}
