// What changes a brand. Each answer goes into the query cache, where the open brand and the list are read from. The names
// in capitals are agreed ones, of plain functions without a reducer.
import { keepAnswer } from "../cache/patch";
import { refresh } from "../cache/refresh";
import type { Attempt } from "../form/useWrite";
import type { Brand } from "./brand";
import { brandKeys, createBrand, getBrand, updateBrand } from "./brand-service";

const keep = (brand: Brand) => keepAnswer(brandKeys.detail(brand.id), brand);

/** Reads the lists of brands again. It never rejects: their queries tell. */
export const FETCH_BRANDS = (): Promise<void> => refresh({ queryKey: brandKeys.list });

export const FETCH_BRAND = async (id: string): Promise<Brand> => keep(await getBrand(id));

async function save(answer: Promise<Brand>): Promise<Brand> {
  const brand = await keep(await answer);
  await FETCH_BRANDS();
  return brand;
}

export const CREATE_BRAND = (values: object, attempt?: Attempt): Promise<Brand> => save(createBrand(values, attempt));

export const UPDATE_BRAND = (id: string, values: object): Promise<Brand> => save(updateBrand(id, values));
