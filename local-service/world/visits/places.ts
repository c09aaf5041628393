import type { JourneyPlace } from '@/types/ipJourney'

export type Place = JourneyPlace & Record<'country_code' | 'country' | 'city' | 'state', string>

/** City, state, latitude, longitude. The first ones are the busiest; some states still have a former name. */
const INDIA = `Mumbai, Maharashtra, 19.076, 72.8777; Bengaluru, Karnataka, 12.9716, 77.5946; Delhi, NCT of Delhi, 28.6139,
  77.209; Pune, Maharashtra, 18.5204, 73.8567; Hyderabad, Telangana, 17.385, 78.4867; Ahmedabad, Gujarat, 23.0225,
  72.5714; Chennai, Tamil Nadu, 13.0827, 80.2707; Kolkata, West Bengal, 22.5726, 88.3639; Surat, Gujarat, 21.1702,
  72.8311; Jaipur, Rajasthan, 26.9124, 75.7873; Lucknow, Uttar Pradesh, 26.8467, 80.9462; Gurugram, Haryana, 28.4595,
  77.0266; Kochi, Kerala, 9.9312, 76.2673; Indore, Madhya Pradesh, 22.7196, 75.8577; Visakhapatnam, Andhra Pradesh,
  17.6868, 83.2185; Ludhiana, Punjab, 30.901, 75.8573; Patna, Bihar, 25.5941, 85.1376; Bhubaneswar, Orissa, 20.2961,
  85.8245; Raipur, Chhattisgarh, 21.2514, 81.6296; Ranchi, Jharkhand, 23.3441, 85.3096; Dehradun, Uttaranchal, 30.3165,
  78.0322; Guwahati, Assam, 26.1445, 91.7362; Panaji, Goa, 15.4909, 73.8278; Srinagar, Jammu & Kashmir, 34.0837,
  74.7973; Shimla, Himachal Pradesh, 31.1048, 77.1734; Puducherry, Pondicherry, 11.9416, 79.8083`

/** City, region, latitude, longitude, country, its code, continent, time zone. */
const ABROAD = `Dubai, Dubai, 25.2048, 55.2708, United Arab Emirates, AE, Asia, Asia/Dubai; Singapore, Singapore, 1.3521,
  103.8198, Singapore, SG, Asia, Asia/Singapore; London, England, 51.5072, -0.1276, United Kingdom, GB, Europe,
  Europe/London; San Jose, California, 37.3387, -121.8853, United States, US, North America, America/Los_Angeles;
  New York, New York, 40.7128, -74.006, United States, US, North America, America/New_York; Toronto, Ontario, 43.6532,
  -79.3832, Canada, CA, North America, America/Toronto; Sydney, New South Wales, -33.8688, 151.2093, Australia, AU,
  Oceania, Australia/Sydney; Frankfurt, Hesse, 50.1109, 8.6821, Germany, DE, Europe, Europe/Berlin; Kathmandu, Bagmati,
  27.7172, 85.324, Nepal, NP, Asia, Asia/Kathmandu; Dhaka, Dhaka, 23.8103, 90.4125, Bangladesh, BD, Asia, Asia/Dhaka;
  Amsterdam, North Holland, 52.3676, 4.9041, Netherlands, NL, Europe, Europe/Amsterdam; Tokyo, Tokyo, 35.6762, 139.6503,
  Japan, JP, Asia, Asia/Tokyo; Nairobi, Nairobi, -1.2921, 36.8219, Kenya, KE, Africa, Africa/Nairobi; Sao Paulo,
  Sao Paulo, -23.5558, -46.6396, Brazil, BR, South America, America/Sao_Paulo`

const HOME = ['India', 'IN', 'Asia', 'Asia/Kolkata']

function placesIn(table: string): Place[] {
  return table.split(';').map((line) => {
    const fields = line.split(',').map((field) => field.trim().replace(/\s+/g, ' '))
    const [city = '', state = '', latitude, longitude, ...land] = fields
    const [country = '', country_code = '', continent, timezone] = land.length ? land : HOME
    return {
      city,
      state,
      country,
      country_code,
      continent,
      timezone,
      latitude: Number(latitude),
      longitude: Number(longitude),
    }
  })
}

export const indianPlaces = placesIn(INDIA)
export const placesAbroad = placesIn(ABROAD)
