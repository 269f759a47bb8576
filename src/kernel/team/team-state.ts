/*
 * Keeps one slice of invitations and members for each team scope, injected into the root reducer
 * when this module loads. Fetched lists arrive through success actions that are matched by type
 * alone, and invitations just sent through the local actions made here. `selectTeam` reads the
 * slice of a scope.
 */
import { createAction, createReducer } from "@reduxjs/toolkit";
import type { JsonApiRecord } from "../api/json-api";
import { createAsyncAction, type Phases } from "../store/async-action";
import { rootReducer, type AppDispatch, type RootState } from "../store/store";
import {
  membersOfScope,
  withSentInvitations,
  type InvitationValues,
  type TeamInvitation,
  type TeamMember,
  type TeamPerson,
  type TeamScope,
} from "./team-records";

/** What the team page of an event, a brand or a tour shows; a list is absent until it is loaded. */
export interface TeamState {
  invitations?: TeamInvitation[];
  eventMembers?: TeamMember[];
  brandMembers?: TeamMember[];
  tourMembers?: TeamMember[];
}

declare module "../store/store" {
  interface LazySlices {
    eventTeam: TeamState;
    brandTeam: TeamState;
    tourTeam: TeamState;
  }
}

/**
 * Sends no request: it dispatches the success phase with the values themselves as payload, which
 * the `invited` case of the scope's reducer picks up.
 */
const noteLocally = (phases: Phases<InvitationValues>, values: InvitationValues) => (dispatch: AppDispatch) =>
  void dispatch(phases.success(values));

export const { ADD_EVENT_TEAM_INVITATION_LOCAL } = createAsyncAction("ADD_EVENT_TEAM_INVITATION_LOCAL", noteLocally);
export const { ADD_BRAND_TEAM_INVITATION_LOCAL } = createAsyncAction("ADD_BRAND_TEAM_INVITATION_LOCAL", noteLocally);
export const { ADD_TOUR_TEAM_INVITATION_LOCAL } = createAsyncAction("ADD_TOUR_TEAM_INVITATION_LOCAL", noteLocally);

/** The requests are the team pages' own: FETCH_BRAND_TEAM_MEMBERS and its like, which succeed with the answer. */
function teamReducer(scope: TeamScope) {
  // "event" gives "EVENT_TEAM", and so "FETCH_EVENT_TEAM_MEMBERS_SUCCESS" below. These types must
  // equal the names given to `createAsyncAction` plus its "_SUCCESS", or the reducer silently
  // ignores the answer.
  const team = `${scope.toUpperCase()}_TEAM`;
  const membersFetched = createAction<{ data?: JsonApiRecord<TeamPerson>[] }>(`FETCH_${team}_MEMBERS_SUCCESS`);
  const invitationsFetched = createAction<{ data?: TeamInvitation[] }>(`FETCH_${team}_INVITATIONS_SUCCESS`);
  const invited = createAction<InvitationValues>(`ADD_${team}_INVITATION_LOCAL_SUCCESS`);
  return createReducer<TeamState>({}, (builder) =>
    builder
      .addCase(membersFetched, (state, { payload: { data } }) => {
        // A person's record carries permissions of several scopes, so one answer fills all three
        // lists of this slice. An answer without `data` sets them to undefined, which reads as not
        // loaded.
        for (const each of ["event", "brand", "tour"] as const)
          state[`${each}Members`] = data && membersOfScope(each, data);
      })
      .addCase(invitationsFetched, (state, { payload }) => void (state.invitations = payload.data))
      .addCase(invited, (state, { payload }) => {
        state.invitations = withSentInvitations(scope, state.invitations ?? [], payload);
      }),
  );
}

// `inject` changes `rootReducer` itself, so the result needn't be kept. A store that already
// exists has the new slices in its state from its next action on.
rootReducer
  .inject({ reducerPath: "eventTeam", reducer: teamReducer("event") })
  .inject({ reducerPath: "brandTeam", reducer: teamReducer("brand") })
  .inject({ reducerPath: "tourTeam", reducer: teamReducer("tour") });

/**
 * One shared object, because a new `{}` on each call would look like a change to `useSelector` and
 * render its components again.
 */
const unloaded: TeamState = {};

export const selectTeam = (state: RootState, scope: TeamScope): TeamState => state[`${scope}Team`] ?? unloaded;
