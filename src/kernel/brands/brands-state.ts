/*
 * Holds the listed brands, the selected brand and the selected tour in the Redux store. Each
 * action replaces its value whole, and logging out returns both slices to their empty start.
 */
import { createAction, createReducer } from "@reduxjs/toolkit";
import type { Brand, Tour } from "./brand";
import { LOGOUT_SUCCESS } from "../session/session-actions";

export const BRAND_SELECTED = createAction<Brand>("BRAND_SELECTED");
export const BRANDS_LISTED = createAction<Brand[]>("BRANDS_LISTED");
export const TOUR_SELECTED = createAction<Tour>("TOUR_SELECTED");

const noBrands: { brands: Brand[]; selected: Brand | null } = { brands: [], selected: null };
const noTours: { selected: Tour | null } = { selected: null };

/**
 * A new list leaves `selected` as it is, even where the selected brand isn't in that list.
 */
export const brandsReducer = createReducer(noBrands, (builder) =>
  builder
    .addCase(BRANDS_LISTED, (state, { payload }) => ({ ...state, brands: payload }))
    .addCase(BRAND_SELECTED, (state, { payload }) => ({ ...state, selected: payload }))
    .addCase(LOGOUT_SUCCESS, () => noBrands),
);

export const toursReducer = createReducer(noTours, (builder) =>
  builder.addCase(TOUR_SELECTED, (_, { payload }) => ({ selected: payload })).addCase(LOGOUT_SUCCESS, () => noTours),
);
