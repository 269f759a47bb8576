// Invitations to a collective, a vendor or a venue.
import { flag, number, optional, parse, readAnswer, readSaved, record } from "@/kernel/api/record";
import { text, whereSent, type Infer } from "@/kernel/api/record";
import { postAsVisitor } from "../page/post-attributes";

export type JoinKind = "collective" | "vendor" | "venue";

const JoinInvitation = record({
  resourceName: text,
  ...whereSent({
    invitedEmail: text,
    /** A key of the role names, such as "vendor_admin". */
    role: text,
  }),
});
export type JoinInvitation = Infer<typeof JoinInvitation>;

const Joined = record({
  collectiveId: optional(number),
  vendorId: optional(number),
  venueId: optional(number),
  accountCreated: flag,
  accountEmail: text,
});

/**
 * The names are spread into the request as they stand, so renaming a field here changes what is
 * sent.
 */
export interface JoiningAccount {
  first_name: string;
  last_name: string;
  password: string;
  email?: string;
}

/**
 * Kind "vendor" and step "check" give "vendor-invitations/check".
 */
const post = (kind: JoinKind, step: string, body: object) => postAsVisitor(`${kind}-invitations/${step}`, body);

export const fetchJoinInvitation = async (kind: JoinKind, token: string) =>
  readAnswer(JoinInvitation, await post(kind, "check", { token }));

export async function acceptJoinInvitation(kind: JoinKind, token: string, account?: JoiningAccount) {
  // The email comes after the spread and so replaces the account's own: a blank one becomes
  // undefined instead of going out as an address.
  const body = { token, ...account, email: account?.email || undefined };
  const answer = readSaved(Joined, await post(kind, "accept", body), parse(Joined, {}));
  const { collectiveId, vendorId, venueId, ...joined } = answer;
  // The first id present wins, in this order: an answer with only vendorId 7 gives resourceId 7.
  // With none of the three it is 0, so callers get a number either way.
  return { resourceId: collectiveId ?? vendorId ?? venueId ?? 0, ...joined };
}
