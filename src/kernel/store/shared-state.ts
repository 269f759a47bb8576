/*
 * Keeps two flags and one setting in the store, the flags false and the setting from the app's
 * config at first. A payload may be partial: keys it lacks keep their values.
 */
import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import { appConfig } from "../config";

/** What the page's domain decides: the white-label partner it belongs to. */
interface SharedState {
  isVlDomain: boolean;
  isQhDomain: boolean;
  QUIL_CONSUMER: string;
}

export const SET_SHARED_STATE = createAction<Partial<SharedState>>("SET_SHARED_STATE");

const initial: SharedState = { isVlDomain: false, isQhDomain: false, QUIL_CONSUMER: appConfig.QUIL_CONSUMER };

export const sharedReducer = (state = initial, action: UnknownAction): SharedState =>
  SET_SHARED_STATE.match(action) ? { ...state, ...action.payload } : state;
