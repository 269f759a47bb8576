// The API's own directory of places, which answers where no maps key is set.
import { apiClient } from "../api/api-client";
import { contentOf } from "../api/record";
import type { Place, PlacePrediction } from "./place";

export interface DirectoryPlace extends Omit<Place, "geometry"> {
  latitude: number;
  longitude: number;
}

export async function searchDirectory(text: string): Promise<PlacePrediction[]> {
  return contentOf((await apiClient.get("places", { params: { text } })).data) as PlacePrediction[];
}

/**
 * The id is encoded so that a slash in it can't split the path.
 */
export async function readDirectoryPlace(placeId: string): Promise<Place> {
  const { data } = await apiClient.get(`places/${encodeURIComponent(placeId)}`);
  const { latitude, longitude, ...place } = contentOf(data) as DirectoryPlace;
  // Flat coordinates become functions, the form in which the maps interface gives them, so
  // `placeToAddress` reads places from either source alike.
  return { ...place, geometry: { location: { lat: () => latitude, lng: () => longitude } } };
}
