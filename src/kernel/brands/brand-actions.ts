import type { Brand } from "./brand";
import { queryClient } from "../cache/query-client";
import { createAsyncAction } from "../store/async-action";
import type { AppDispatch } from "../store/store";
import { BRAND_SELECTED, BRANDS_LISTED, TOUR_SELECTED } from "./brands-state";

const service = () => import("./brand-service");

type Service = Awaited<ReturnType<typeof service>>;

const select = (ask: (service: Service) => Promise<Brand>) => async (dispatch: AppDispatch) => {
  const brands = await service();
  const brand = await ask(brands);
  queryClient.setQueryData(brands.brandKeys.detail(brand.id), brand);
  dispatch(BRAND_SELECTED(brand));
  return brand;
};

const save = (ask: (service: Service) => Promise<Brand>) => async (dispatch: AppDispatch) => {
  const brand = await select(ask)(dispatch);
  const { brandKeys } = await service();
  // Searches and shorter lists stand under the list's key.
  void queryClient.invalidateQueries({ queryKey: brandKeys.list, refetchType: "none" });
  // The save has worked whether or not the list can be read again.
  await dispatch(FETCH_BRANDS()).catch(() => {});
  return brand;
};

export const { FETCH_BRANDS } = createAsyncAction("FETCH_BRANDS", () => async (dispatch) => {
  const { getBrands, brandKeys } = await service();
  const { data } = await getBrands();
  queryClient.setQueryData(brandKeys.list, data);
  dispatch(BRANDS_LISTED(data));
  return data;
});

export const { FETCH_BRAND } = createAsyncAction("FETCH_BRAND", (_, id: string) =>
  select(({ getBrand }) => getBrand(id)),
);

export const { FETCH_EVENT_BRAND } = createAsyncAction("FETCH_EVENT_BRAND", (_, eventId: string) =>
  select(({ getEventBrand }) => getEventBrand(eventId)),
);

export const { CREATE_BRAND } = createAsyncAction("CREATE_BRAND", (_, values: object) =>
  save(({ createBrand }) => createBrand(values)),
);

export const { UPDATE_BRAND } = createAsyncAction("UPDATE_BRAND", (_, id: string, values: object) =>
  save(({ updateBrand }) => updateBrand(id, values)),
);

export const { FETCH_TOUR } = createAsyncAction("FETCH_TOUR", (_, id: string) => async (dispatch) => {
  const tour = await (await service()).getTour(id);
  dispatch(TOUR_SELECTED(tour));
  return tour;
});
