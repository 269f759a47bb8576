/*
 * Checks the invitation of a link and fills the gaps in the answer, so that the page gets definite
 * values. When a signed-in person's address doesn't match, it also settles whether the invitation
 * is reserved, first from the check itself and otherwise from the event, brand or tour concerned.
 */
import { getBrand, getTour } from "@/kernel/brands/brand-service";
import { fetchEvent } from "@/kernel/events/event-service";
import { useAppSelector } from "@/kernel/store/store";
import { useLinkCheck } from "../page/useLinkCheck";
import type { InvitationCheck } from "./invitation";
import { CHECK_TEAM_INVITATION_HASH } from "./invitation-actions";

async function fetchResource({ invitation, ...check }: InvitationCheck): Promise<object | void> {
  // The invitation's own id goes before the outer one. The type below is chosen separately in the
  // same way, so the two may come from different levels.
  const id = invitation?.resourceId ?? check.resourceId;
  if (!id) return;
  switch (invitation?.resourceType ?? check.resourceType) {
    case "event":
      return fetchEvent(id);
    case "brand":
      return getBrand(String(id));
    case "tour":
      return getTour(String(id));
    default:
      console.warn("No resource type found for invitation");
  }
}

/** Whether only the invited address may accept. Somebody outside a team can't read its record, so the check may say it. */
async function isReserved(check: InvitationCheck): Promise<boolean> {
  const said = check.invitation?.flagForceAcceptInvitationByEmailHolder;
  // A false that was said is final; only a missing flag leads to the fetch. If that fails, the
  // result is false and the mismatch isn't treated as reserved.
  if (said !== undefined) return said;
  const resource = await fetchResource(check).catch((failure: unknown) =>
    console.warn("Failed to fetch resource data:", failure),
  );
  return (
    !!resource &&
    "flagForceAcceptInvitationByEmailHolder" in resource &&
    !!resource.flagForceAcceptInvitationByEmailHolder
  );
}

/** What the platform says of the link's invitation, for whoever is signed in. */
export function useInvitationCheck(search: string, enabled: boolean) {
  const userId = useAppSelector((state) => state.auth.user?.id);
  // The user's id is part of the key, so the same link gets another key once somebody signs in or
  // changes account.
  return useLinkCheck(enabled && `${userId} ${search}`, async () => {
    const { data } = await CHECK_TEAM_INVITATION_HASH(Object.fromEntries(new URLSearchParams(search)));
    return {
      ...data,
      isNewCustomer: data.isNewCustomer ?? true,
      extraFields: data.extraFields ?? [],
      isReserved: !!userId && !!data.invitation?.isEmailMismatch && (await isReserved(data)),
    };
  });
}
