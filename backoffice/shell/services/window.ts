import { byId } from '../../server/lookup';
import { service } from '../../server/service';

/** The brands of the user's store. Users without a store look after all brands. */
service('com.kelo.app.service.stock.QueryDepotBrandService', { form: 'invoke', keys: 'depot_id user_id?' }, ({ db, store }) =>
  (store?.brandIds.map((id) => byId(db.brands, id)!) ?? db.brands).map(({ id, name, logo }) => ({
    brand_id: id,
    brand_name: name,
    val_img: logo,
  })),
);
