import { createAction, createReducer } from "@reduxjs/toolkit";
import { isPassingFailure } from "../api/failures";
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

function answered({ data, pendingTwoFactor = false, isRemembered }: SessionAnswer): AuthState {
  const staffPreview = !!data?.ksStaff && readStaffPreview(data.id);
  return {
    ...signedOut,
    pendingTwoFactor,
    updateTime: isRemembered ? null : Date.now(),
    ...withUser(data, staffPreview),
  };
}

export const authReducer = createReducer<AuthState>({ ...signedOut, initialized: false, checked: false }, (builder) =>
  builder
    .addCase(FETCH_SESSION_SUCCESS, (_state, { payload }) => answered(payload))
    .addCase(LOGIN_SUCCESS, (_state, { payload }) => answered(payload))
    .addCase(FETCH_SESSION_FAIL, (_state, { payload: failure }) =>
      failure && isPassingFailure(failure) ? { ...signedOut, checked: false, unreachable: true } : signedOut,
    )
    .addCase(LOGOUT_SUCCESS, () => signedOut)
    .addCase(SET_STAFF_PREVIEW, (state, { payload }) => ({
      ...state,
      ...withUser(state.realUser, payload && !!state.realUser?.ksStaff),
    })),
);
