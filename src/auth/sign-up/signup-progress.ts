/*
 * Keeps what a sign-up must remember between its pages: the account form's plain fields, the brand
 * being set up, and which steps are done. The first two live in web storage and outlast a reload,
 * while the done flags live in a `signup` slice of the store. Importing this module is what adds
 * that slice, so code that reads or dispatches the flags depends on the import.
 */
import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import { useLocation } from "react-router";
import { isObject, toNumberOr } from "@/kernel/api/loose-values";
import { isSharedComputer } from "@/kernel/session/shared-computer";
import { rootReducer } from "@/kernel/store/store";
import { routerText } from "../page/arrival";
import { browserStorage, tabStorage } from "@/kit/browser/stored";

const ACCOUNT_KEY = "createAccountState";
const BRAND_KEY = "signUpBrandId";
const KEPT_FIELDS = ["email", "firstName", "lastName", "phone", "country"] as const;

type AccountProgress = Partial<Record<(typeof KEPT_FIELDS)[number], string>>;

/**
 * Copies just the listed fields, and those only when they are strings. It runs on writing, which
 * keeps passwords out of storage, and again on reading, so malformed stored data comes back as an
 * empty object.
 */
const keptOf = (values: unknown): AccountProgress =>
  Object.fromEntries(
    KEPT_FIELDS.flatMap((name) => (isObject(values) && typeof values[name] === "string" ? [[name, values[name]]] : [])),
  );

/** Lets the account form outlive a reload, all but its passwords. */
export function saveAccountProgress(values: AccountProgress): void {
  // On a shared computer nothing is written, though a value stored earlier is not removed here.
  if (!isSharedComputer()) browserStorage.write(ACCOUNT_KEY, JSON.stringify(keptOf(values)));
}

export const readAccountProgress = (): AccountProgress => keptOf(browserStorage.readJson(ACCOUNT_KEY));
export const forgetAccountProgress = (): void => browserStorage.remove(ACCOUNT_KEY);

/** Each tab keeps its own, as another may be setting up the next brand. */
export function rememberSignupBrand(brandId: string | number): void {
  for (const storage of [tabStorage, browserStorage]) storage.write(BRAND_KEY, String(brandId));
}

/**
 * The tab's own value comes first. Browser storage serves a tab that has none yet, and there the
 * last brand written by any tab wins.
 */
const rememberedBrand = () => tabStorage.read(BRAND_KEY) ?? browserStorage.read(BRAND_KEY);

/** The brand that the steps after its creation are about (0 without one), and whether its owner had an account before. */
export function useSignupBrand(): { brandId: number; createBrandOnly: boolean } {
  // A brand in router state beats the remembered one. The path test covers a `/brand/new` address
  // opened without router state.
  const { state, pathname } = useLocation();
  return {
    brandId: toNumberOr(routerText(state, "brandId") ?? rememberedBrand()),
    createBrandOnly: !!routerText(state, "createBrandOnly") || /^\/brands?\/new/.test(pathname),
  };
}

/**
 * With `createBrandOnly` the paths start with `/brand/new`, which `useSignupBrand` recognises by
 * its pattern; changing one means changing the other.
 */
export function brandStepPaths(createBrandOnly: boolean) {
  const base = createBrandOnly ? "/brand/new" : "/welcome";
  return {
    brand: createBrandOnly ? base : "/welcome/create-brand",
    team: `${base}/invite-team`,
    payout: `${base}/payout-mode`,
  };
}

export const SET_HAS_BRANDS = createAction<boolean>("SET_HAS_BRANDS");
export const SET_HAS_TEAM_INVITATION = createAction<boolean>("SET_HAS_TEAM_INVITATION");
export const SET_HAS_PAYOUT_MODE = createAction<boolean>("SET_HAS_PAYOUT_MODE");

const nothingDone = { hasBrands: false, hasTeamInvitation: false, hasPayoutMode: false };

declare module "@/kernel/store/store" {
  interface LazySlices {
    signup: typeof nothingDone;
  }
}

rootReducer.inject({
  reducerPath: "signup",
  reducer(state = nothingDone, action: UnknownAction) {
    if (SET_HAS_BRANDS.match(action)) return { ...state, hasBrands: action.payload };
    if (SET_HAS_TEAM_INVITATION.match(action)) return { ...state, hasTeamInvitation: action.payload };
    if (SET_HAS_PAYOUT_MODE.match(action)) return { ...state, hasPayoutMode: action.payload };
    return state;
  },
});
