/** Whether breakfast is still served at this local time, until 10:30. */
export const isBreakfastTime = (time: Date) => time.getHours() * 60 + time.getMinutes() <= 10 * 60 + 30;
