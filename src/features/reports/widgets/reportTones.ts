/** What users' reports draw tones in; staff's are those of all charts. */
export const REPORT_TONES = { profit: '#16a34a', loss: '#dc2626', warn: '#ca8a04' }
