import type { Brand } from "./brand";
import { queryClient } from "../cache/query-client";
import { createAsyncAction } from "../store/async-action";
import type { AppDispatch } from "../store/store";
import { brandKeys, createBrand, getBrand, getBrands, getEventBrand, getTour, updateBrand } from "./brand-service";
import { BRAND_SELECTED, BRANDS_LISTED, TOUR_SELECTED } from "./brands-state";

const select = (ask: () => Promise<Brand>) => async (dispatch: AppDispatch) => {
  const brand = await ask();
  queryClient.setQueryData(brandKeys.detail(brand.id), brand);
  dispatch(BRAND_SELECTED(brand));
  return brand;
};

const save = (ask: () => Promise<Brand>) => async (dispatch: AppDispatch) => {
  const brand = await select(ask)(dispatch);
  // Searches and shorter lists stand under the list's key.
  void queryClient.invalidateQueries({ queryKey: brandKeys.list, refetchType: "none" });
  // The save has worked whether or not the list can be read again.
  await dispatch(FETCH_BRANDS()).catch(() => {});
  return brand;
};

export const { FETCH_BRANDS } = createAsyncAction("FETCH_BRANDS", () => async (dispatch) => {
  const { data } = await getBrands();
  queryClient.setQueryData(brandKeys.list, data);
  dispatch(BRANDS_LISTED(data));
  return data;
});

export const { FETCH_BRAND } = createAsyncAction("FETCH_BRAND", (_, id: string) => select(() => getBrand(id)));

export const { FETCH_EVENT_BRAND } = createAsyncAction("FETCH_EVENT_BRAND", (_, eventId: string) =>
  select(() => getEventBrand(eventId)),
);

export const { CREATE_BRAND } = createAsyncAction("CREATE_BRAND", (_, values: object) =>
  save(() => createBrand(values)),
);

export const { UPDATE_BRAND } = createAsyncAction("UPDATE_BRAND", (_, id: string, values: object) =>
  save(() => updateBrand(id, values)),
);

export const { FETCH_TOUR } = createAsyncAction("FETCH_TOUR", (_, id: string) => async (dispatch) => {
  const tour = await getTour(id);
  dispatch(TOUR_SELECTED(tour));
  return tour;
});
