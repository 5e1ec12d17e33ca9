import { inject } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { GorvelLocationService } from '../api/gorvel-location.service';
import { AppStateActions } from '../facade/app-state-actions.service';
import { GeocodeResult } from '../models/geocode.model';
import { Restaurant } from '../models/restaurant.model';
import { UserDeliveryAddress } from '../models/user-delivery-address.model';
import { CoreEnvironment } from '../settings/core-environment';
import { Point, calcRadius, distanceBetweenLocations, findDistance } from './distance';

/** Restaurants that may deliver to an address, nearest first. */
export interface DeliveryCandidates {
  locations: Restaurant[];
  address: UserDeliveryAddress;
}

/** The part of the device's position data that the finder uses. */
export interface PositionAnswer {
  coords: Point;
}

const NEARBY_MILES = 30;

/** Base layer of `FinderService`: places shared by the finder's screens, and restaurants near them. */
export abstract class FinderCandidatesBase {
  /** Position of the device. */
  readonly positionSource = new BehaviorSubject<PositionAnswer | null>(null);
  readonly position = this.positionSource.asObservable();

  /** The place chosen in the search box. */
  readonly selectedGeolocationPositionSource = new BehaviorSubject<GeocodeResult | null>(null);
  readonly selectedGeolocationPosition = this.selectedGeolocationPositionSource.asObservable();

  readonly calcRadius = calcRadius;
  readonly findDistance = findDistance;
  readonly distanceBetweenLocations = distanceBetweenLocations;

  protected readonly actions = inject(AppStateActions);
  private readonly locationClient = inject(GorvelLocationService);

  /**
   * Returns restaurants that may deliver to a place, and the delivery address: `saved` with the coordinates of `place`,
   * or else the address of `place`. Also stores the address, unless `skipGuestAddress` is set.
   */
  async setupBasket(
    place: GeocodeResult,
    skipGuestAddress = false,
    saved?: UserDeliveryAddress | null,
  ): Promise<DeliveryCandidates> {
    const found = (await this.locationClient.search(place.latitude, place.longitude)) ?? [];
    const locations = found
      .filter((restaurant) => restaurant.isavailable && restaurant.canDeliver())
      .sort(distanceBetweenLocations)
      .slice(0, CoreEnvironment.limitDispatchAttemptStores || undefined);
    const address = saved ? new UserDeliveryAddress({ ...saved, geocode: place }) : addressOf(place);
    if (!skipGuestAddress) this.actions.addGuestAddress(address);
    return { locations, address };
  }

  /** Returns the place of a saved address, or `undefined` if the geocoder doesn't find it. */
  async placeOf(address: UserDeliveryAddress): Promise<GeocodeResult | undefined> {
    if (address.geocode) return address.geocode;
    const [place] = await firstValueFrom(this.locationClient.geocodeSearch(address.toGeocodeQuery()));
    return place;
  }

  /** Returns the restaurants near the address, or all if its position is unknown. */
  async getGeoCode(address: UserDeliveryAddress, locations: Restaurant[]): Promise<Restaurant[]> {
    const place = await this.placeOf(address);
    return place ? this.findNearByLocations(place, locations) : locations;
  }

  findNearByLocations(point: Point, locations: Restaurant[]): Restaurant[] {
    return locations.filter((location) => findDistance(location, point) < NEARBY_MILES);
  }
}

export function addressOf(geocode: GeocodeResult): UserDeliveryAddress {
  const { street, city, state, postal, subpremise } = geocode.parsedAddress ?? {};
  const building = /^\d+$/.test(subpremise ?? '') ? `#${subpremise}` : subpremise;
  return new UserDeliveryAddress({ geocode, streetaddress: street, city, state, zipcode: postal, building });
}
