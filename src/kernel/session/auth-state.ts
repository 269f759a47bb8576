import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import { isPassingFailure } from "../api/failures";
import { dictionary, flag, optional, parse, record, whereSent } from "../api/record";
import { FETCH_SESSION_FAIL, FETCH_SESSION_SUCCESS, LOGIN_SUCCESS, LOGOUT_SUCCESS } from "./session-actions";
import type { SessionAnswer } from "./session-actions";
import { viewedAsCustomer, type SessionUser } from "./session-user";
import { readStaffPreview } from "./staff-view";

interface AuthState {
  initialized: boolean;
  /** Whether the page knows if somebody is signed in. */
  checked: boolean;
  /** The server gave no answer about the session, which may well be a good one. */
  unreachable: boolean;
  pendingTwoFactor: boolean;
  /** The user has signed out in this tab, where somebody else may come next. */
  hasLeft: boolean;
  /** When the server last confirmed the session. */
  updateTime: number | null;
  realUser: SessionUser | null;
  /** A staff member sees the dashboard as a customer would. */
  staffPreview: boolean;
  /** The user that the rest of the dashboard sees. */
  user: SessionUser | null;
}

export const SET_STAFF_PREVIEW = createAction<boolean>("SET_STAFF_PREVIEW");

const signedOut: AuthState = {
  initialized: true,
  checked: true,
  unreachable: false,
  pendingTwoFactor: false,
  hasLeft: false,
  updateTime: null,
  realUser: null,
  staffPreview: false,
  user: null,
};

function withUser(
  realUser: SessionUser | null,
  staffPreview: boolean,
): Pick<AuthState, "realUser" | "staffPreview" | "user"> {
  return { realUser, staffPreview, user: realUser && staffPreview ? viewedAsCustomer(realUser) : realUser };
}

/** What opens more of the dashboard: sent as "0", it would count as set. */
const Rights = record(
  whereSent({
    ksStaff: flag,
    isSuperAdmin: flag,
    payoutAdmin: flag,
    clientRoles: optional(dictionary(flag)),
    rolloutFlags: dictionary(optional(flag)),
  }),
);

function answered({ data, pendingTwoFactor = false, isRemembered }: SessionAnswer): AuthState {
  // Lists name their people by texts; the session may name its user by a number.
  const user = data && { ...data, ...parse(Rights, data), id: String(data.id) };
  const staffPreview = !!user?.ksStaff && readStaffPreview(user.id);
  return {
    ...signedOut,
    pendingTwoFactor,
    updateTime: isRemembered ? null : Date.now(),
    ...withUser(user, staffPreview),
  };
}

const unknown: AuthState = { ...signedOut, initialized: false, checked: false };

export function authReducer(state = unknown, action: UnknownAction): AuthState {
  if (FETCH_SESSION_SUCCESS.match(action) || LOGIN_SUCCESS.match(action)) return answered(action.payload);
  if (FETCH_SESSION_FAIL.match(action))
    return action.payload && isPassingFailure(action.payload)
      ? { ...signedOut, checked: false, unreachable: true }
      : signedOut;
  if (LOGOUT_SUCCESS.match(action)) return { ...signedOut, hasLeft: true };
  if (SET_STAFF_PREVIEW.match(action)) {
    const staffPreview = action.payload && !!state.realUser?.ksStaff;
    // A new state would draw the whole page again.
    if (staffPreview !== state.staffPreview) return { ...state, ...withUser(state.realUser, staffPreview) };
  }
  return state;
}
