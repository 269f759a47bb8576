// What is known of an event's memberships without asking. Each gives nothing while its records aren't loaded.
import type { Page } from "@/kernel/api/page";
import { queryClient } from "@/kernel/cache/query-client";
import { standingVisits } from "./membership-rules";
import { membershipsQuery, membersQuery, type Member } from "./memberships";

export const selectMemberships = (eventId: string) => queryClient.getQueryData(membershipsQuery(eventId).queryKey);

export const selectMembershipData = (eventId: string, membershipId: string) =>
  selectMemberships(eventId)?.find(({ id }) => id === membershipId);

/** The members on the page that is shown. */
export const selectMembershipList = (eventId: string) =>
  queryClient.getQueriesData<Page<Member>>({ queryKey: membersQuery(eventId).key, type: "active" })[0]?.[1]?.rows;

export const selectMembershipItems = (member?: Member) => member?.items;

const selectMembershipVisits = (member?: Member) => member && standingVisits(member.visits);

const lastVisitBy = (moment: "createdAt" | "updatedAt") => (member?: Member) =>
  selectMembershipVisits(member)
    ?.filter((visit) => visit[moment])
    .toSorted((one, other) => one[moment].localeCompare(other[moment]))
    .at(-1);

export const selectVisitAdded = lastVisitBy("createdAt");

export const selectVisitUpdated = lastVisitBy("updatedAt");
