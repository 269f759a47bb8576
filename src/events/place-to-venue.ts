export { placeToVenueFields } from "./form/venue/venue-values";
